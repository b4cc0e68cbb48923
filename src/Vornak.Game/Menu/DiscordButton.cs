using Vornak.Engine.Interface;

namespace Vornak.Menu;

/// <summary>Invites the player to where others of the game meet. Without an address it does not show.</summary>
public sealed class DiscordButton : Component
{
    public string address = "";

    protected override void Started()
    {
        Owner.Active = address.Length > 0;
        Get<Button>()!.Clicked.Add(ButtonPressed);
    }

    public void ButtonPressed() => Browser.Open(address);
}
