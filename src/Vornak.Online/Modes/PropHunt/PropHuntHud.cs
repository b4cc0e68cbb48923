/*
 * Shows the own player's abilities as lines of text on his canvas, with the seconds left, and a
 * rim around the hunter he could stun. After each frame it reads role, cooldowns and target from
 * PropHuntSystem and hands them to its lines and its outline. Once the player is neither prop nor
 * hunter it removes itself, which also brings back the display of weapons.
 */
using Vornak.Engine.Graphics;
using Vornak.Engine.Interface;
using Vornak.Mobile;
using Vornak.Player;

namespace Vornak.Online;

/// <summary>On the player: what he can do in his part, and when again. Who hides has no use for a display of weapons.</summary>
[Order(1100)]
sealed class PropHuntHud : Component
{
    /// <summary>
    /// Keeps what it showed last, so the label is written anew only when the full second or the
    /// distance note changes.
    /// </summary>
    sealed class Line(Label label, string text)
    {
        (int Seconds, bool IsTooFar)? shown;

        /// <summary>
        /// Seconds are rounded up: 3.2 shows 4s, and 0.1 still shows 1s, so the plain white text
        /// comes only when the wait is over. A running cooldown goes before TOO FAR.
        /// </summary>
        public void Show(bool isShown, double cooldown, bool isTooFar = false)
        {
            label.Owner.Active = isShown;
            int seconds = (int)Math.Ceiling(cooldown);
            if (!isShown || shown == (seconds, isTooFar)) return;
            shown = (seconds, isTooFar);
            (label.Text, label.Color) = seconds > 0 ? ($"{text}  {seconds}s", LobbyKit.Dim) : isTooFar ? ($"{text}  TOO FAR", LobbyKit.Dim) : (text, Color.White);
        }

        public void Remove() => label.Owner.Remove();
    }

    PlayerScript player = null!;
    Line change = null!, stun = null!, locator = null!;
    PropHuntOutline outline = null!;

    protected override void Created()
    {
        player = Get<PlayerScript>()!;
        // Buttons do it, which name themselves.
        bool isTouched = TouchScreen.IsUsed;
        change = MakeLine(isTouched ? "CHANGE PROP" : "[J] CHANGE PROP", -26);
        stun = MakeLine(isTouched ? "STUN HUNTER" : "[LMB] STUN HUNTER", -62);
        locator = MakeLine(isTouched ? "LOCATOR" : "[J] Locator", -26);
        outline = Owner.Add<PropHuntOutline>();
    }

    Line MakeLine(string text, float y)
    {
        Label label = Box.Make("Prop Hunt ability", player.mainCanvas.Transform).Pin(new(1, 1), new(-26, y), new(460, 34)).Owner.Add<Label>();
        (label.FontSize, label.Horizontal, label.TakesHits) = (22 * LobbyKit.TypeScale, HorizontalAlignment.Right, false);
        return new(label, text);
    }

    protected override void AfterFrame()
    {
        ushort own = MultiplayerSession.LocalPeerId;
        bool isProp = PropHuntSystem.IsProp(own), isHunter = PropHuntSystem.Enabled && PropHuntSystem.IsHunter(own);
        if (!isProp && !isHunter)
        {
            Remove();
            return;
        }
        bool mayShow = GameManager.main is { paused: false };
        ShowWeapons(!isProp);
        change.Show(isProp && mayShow && PropHuntSystem.AbilitiesVisible, PropHuntSystem.ChangeCooldown);
        // 0 means that there is nobody to stun. The outline then gets null and clears its rim; the
        // same body again costs nothing.
        ushort target = PropHuntSystem.StunTarget(out bool isTooFar);
        stun.Show(isProp && mayShow && PropHuntSystem.AbilitiesVisible, PropHuntSystem.StunCooldown, isTooFar);
        locator.Show(mayShow && PropHuntSystem.LocatorVisible, PropHuntSystem.LocatorCooldown);
        outline.Surround(target != 0 ? NetworkAvatarManager.BodyOf(target) : null);
    }

    void ShowWeapons(bool areShown) =>
        player.weaponNameText.Transform.Parent!.Owner.Active = player.ammoTrans.Owner.Active = areShown;

    protected override void Removed()
    {
        // The labels hang on the player's canvas and not on this component, so they have to be
        // removed one by one.
        foreach (Line line in (Line[])[change, stun, locator]) line.Remove();
        outline.Remove();
        // If the player himself is gone, there is no display left to bring back.
        if (player != null) ShowWeapons(true);
    }
}
