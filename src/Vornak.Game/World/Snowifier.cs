namespace Vornak.World;

/// <summary>Covers everything under the open sky with snow, whatever the weather. It acts before things ask for the weather.</summary>
[StartOrder(90)]
public sealed class Snowifier : Component
{
    protected override void Started()
    {
        foreach (SnowyObject covered in Find.All<SnowyObject>())
        {
            covered.DoSnow();
            covered.Remove();
        }
    }
}
