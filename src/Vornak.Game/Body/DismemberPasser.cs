namespace Vornak.Body;

/// <summary>Names the place where the body is cut when this limb takes too much damage.</summary>
public sealed class DismemberPasser : Component
{
    public DismemberManager relevantDismember = null!;
}
