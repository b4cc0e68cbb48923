using Vornak.Engine.Graphics;
using Vornak.Engine.Interface;

namespace Vornak.Online;

/// <summary>The hands of the others, each with its name, where they point in the level.</summary>
sealed class EditorHands
{
    /// <summary>Seconds without news after which a hand goes.</summary>
    const double Lifetime = 3;

    /// <summary>Seconds from one place to the next: as long as they took, within reason.</summary>
    const double ShortestGlide = 1.0 / 30, LongestGlide = 1.0 / 15;

    // Pixels in a window of 1440 lines; smaller windows show them at three quarters.
    const float HandSize = 48, HandAbovePointer = 10, NameBelowPointer = 46, NameSize = 24, DiscSize = 56, DiscAlpha = 0.4f;

    static readonly Color yellow = new(1, 1, 0);

    sealed class Hand
    {
        public required ushort Owner;
        public required Image Picture;
        public required Image Disc;
        public required Label Name;
        public uint Sequence;
        public Vector2 From, Target;
        public double Updated, Duration;

        public Vector2 PlaceAt(double time) => Vector2.Lerp(From, Target, (float)Math.Clamp((time - Updated) / Duration, 0, 1));
    }

    readonly Canvas canvas;
    readonly Dictionary<ushort, Hand> hands = [];

    /// <summary>Of all characters, by what they are called on the wire.</summary>
    static readonly Dictionary<ulong, Sprite?> sprites = [];

    public EditorHands()
    {
        SceneObject owner = new("Editor Hands");
        canvas = owner.Add<Canvas>();
        canvas.Scaling = CanvasScaling.One;
        // Below the panels: nobody is to guess the number that he types.
        canvas.Order = -1;
    }

    public void Close() => canvas.Owner.Remove();

    static Sprite? SpriteOf(ulong character)
    {
        if (sprites.Count == 0)
            foreach (Character known in Characters.All)
                sprites[NetworkWireId.FromString(known.Prefab)] = Template.Named(known.Prefab).GetAllInChildren<SpriteRenderer>()
                    .FirstOrDefault(static picture => picture.Owner.Name == "HandB" && picture.Sprite != null)?.Sprite;
        return sprites.GetValueOrDefault(character);
    }

    /// <summary>False for what is old, or no hand of anybody.</summary>
    public bool Take(ushort owner, in EditorCursorPacket cursor)
    {
        if (SpriteOf(cursor.CharacterPrefabId) is not { } sprite) return false;
        double now = Time.UnscaledNow;
        if (!hands.TryGetValue(owner, out Hand? hand))
        {
            hand = hands[owner] = Make(owner);
            (hand.From, hand.Duration) = (cursor.Position, ShortestGlide);
        }
        else if ((int)(cursor.Sequence - hand.Sequence) <= 0) return false;
        else (hand.From, hand.Duration) = (hand.PlaceAt(now), Math.Clamp(now - hand.Updated, ShortestGlide, LongestGlide));
        (hand.Target, hand.Updated, hand.Sequence) = (cursor.Position, now, cursor.Sequence);
        hand.Picture.Sprite = sprite;
        hand.Picture.Color = cursor.LeftMouseDown ? Color.Lerp(Color.White, yellow, 0.5f) : Color.White;
        hand.Disc.Color = cursor.LeftMouseDown ? yellow : hand.Name.Color.WithAlpha(DiscAlpha);
        return true;
    }

    Hand Make(ushort owner)
    {
        // Dark hands are lost on dark walls.
        Image disc = MakeImage("Disc"), picture = MakeImage("Hand");
        disc.Sprite = Resources.Load<Sprite>("hud/disc");
        // It points up.
        picture.Transform.LocalAngle = 180;
        Label name = LobbyKit.CreateText(canvas.Transform, "", 0, 0, 600, 40, NameSize, color: Color.FromHsv(owner * 0.618034f % 1, 0.65f, 1));
        (name.Verbatim, name.Shadow, name.Box.Anchor) = (true, 1, default);
        return new() { Owner = owner, Picture = picture, Disc = disc, Name = name };
    }

    Image MakeImage(string name)
    {
        Image image = Box.Make(name, canvas.Transform).Owner.Add<Image>();
        (image.TakesHits, image.Box.Anchor) = (false, default);
        return image;
    }

    /// <summary>When the camera stands where it will be seen from.</summary>
    public void Show()
    {
        if (Camera.Main is not { } camera) return;
        double now = Time.UnscaledNow;
        float scale = 0.75f * Math.Clamp(GameWindow.Size.Y / 1080, 1, 2);
        foreach (Hand hand in hands.Values)
        {
            if (now > hand.Updated + Lifetime)
            {
                Remove(hand.Owner);
                continue;
            }
            Vector2 pointer = camera.WorldToScreen(hand.PlaceAt(now)), size = hand.Picture.Sprite!.PixelSize;
            size *= HandSize * scale / Math.Max(size.X, size.Y);
            hand.Picture.Box.Size = size;
            hand.Picture.Box.AnchoredPosition = pointer + new Vector2(0, HandAbovePointer * scale - size.Y / 2);
            hand.Disc.Box.Size = new(DiscSize * scale);
            hand.Disc.Box.AnchoredPosition = hand.Picture.Box.AnchoredPosition;
            hand.Name.Text = MultiplayerSession.PlayerName(hand.Owner);
            hand.Name.FontSize = NameSize * scale;
            hand.Name.Box.AnchoredPosition = pointer - new Vector2(0, NameBelowPointer * scale);
        }
    }

    public void Remove(ushort owner)
    {
        if (!hands.Remove(owner, out Hand? hand)) return;
        hand.Disc.Owner.Remove();
        hand.Picture.Owner.Remove();
        hand.Name.Owner.Remove();
    }
}
