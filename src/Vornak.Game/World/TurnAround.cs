namespace Vornak.World;

/// <summary>Lets somebody face the other way.</summary>
public sealed class TurnAround : BodyMarker
{
    protected override void Change(BodyScript body) => body.SwitchDir(false);
}
