using Vornak.Engine.Interface;

namespace Vornak.Online;

/// <summary>Shows below each player what he has just said.</summary>
sealed class ChatBubbles(MultiplayerHudUi ui)
{
    const float Lifetime = 5, FadeTime = 0.35f;

    /// <summary>Below the middle of the body, in world units.</summary>
    const float Drop = 1.4f;

    static readonly Vector2 size = new(300, 90);

    readonly Dictionary<ushort, (Label Text, double SaidAt)> bubbles = [];

    public void Add(ChatEntry entry)
    {
        if (!bubbles.TryGetValue(entry.PeerId, out (Label Text, double) bubble))
        {
            bubble.Text = ui.CreateText(new(0.5f), default, size, 14, HorizontalAlignment.Center, bold: true);
            bubble.Text.Transform.SetParent(ui.OverWorld.Transform, keepWorld: false);
            (bubble.Text.Wrap, bubble.Text.Verbatim, bubble.Text.Vertical, bubble.Text.Overflow) = (true, true, VerticalAlignment.Top, TextOverflow.Ellipsis);
            bubble.Text.Box.Pivot = new(0.5f, 1);
        }
        bubble.Text.Text = ChatText.Format(entry.Message);
        bubbles[entry.PeerId] = (bubble.Text, entry.CreatedAt);
    }

    /// <summary>When all stand where they will be seen.</summary>
    public void Place()
    {
        foreach ((ushort peer, (Label text, double saidAt)) in bubbles)
        {
            float age = (float)(Time.UnscaledNow - saidAt);
            BodyScript? body = age >= Lifetime ? null : peer == MultiplayerSession.LocalPeerId ? NetworkAvatarManager.LocalBody : NetworkAvatarManager.RemoteBodyForPeer(peer);
            // Who hides as a thing or in the dark is not given away.
            text.Owner.Active = body != null && !PropHuntSystem.IsProp(body) && BlackoutRule.IsVisible(body);
            if (body == null) continue;
            text.Box.Alpha = Math.Clamp(Math.Min(age, Lifetime - age) / FadeTime, 0, 1);
            ui.PlaceOver(text.Box, body.Transform.Position - new Vector2(0, Drop));
        }
    }
}
