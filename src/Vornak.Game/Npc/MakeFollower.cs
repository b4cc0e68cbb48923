namespace Vornak.Npc;

/// <summary>Makes somebody an ally of the player.</summary>
public sealed class MakeFollower : BodyMarker
{
    protected override void Change(BodyScript body) => body.Brain?.followPlayer = true;
}
