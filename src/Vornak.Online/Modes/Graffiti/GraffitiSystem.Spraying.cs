/*
 * Takes the player from choosing a picture to leaving it on the wall. PrepareToSpray has to run
 * first; ReadInput then acts on one of three states: picker open, picture being placed, or
 * neither. Choose starts the placing and has the sprite made beside the game; once it is there,
 * MovePicture follows the pointer or fingers until Place adds the picture, remembers it and sends
 * it. StopSpraying ends every path and frees a preview that was not placed.
 */
using Vornak.Engine.Graphics;
using Vornak.Engine.Input;
using Vornak.Engine.Interface;
using Vornak.Input;
using Vornak.Menu;
using Vornak.Mobile;
using Vornak.Player;

namespace Vornak.Online;

// What the player himself sprays: he chooses a picture, then moves, sizes and turns it on the wall.
public sealed partial class GraffitiSystem
{
    /// <summary>
    /// Per unit of the wheel: a factor for the size, degrees for the turn.
    /// </summary>
    const float ScaleStep = 1.1f, TurnStep = 7.5f;

    /// <summary>Walking goes on while the mouse is with the picture.</summary>
    static readonly string[] walking = ["MoveLeft", "MoveRight", "MoveUp", "MoveDown", "Jump", "Walk"];

    GraffitiLibrary? library;
    GraffitiPicker? picker;

    /// <summary>Open while a picture is placed: mouse and wheel belong to it.</summary>
    Window placing = null!;
    /// <summary>
    /// Null during placing until the sprite is ready; nothing can be moved or placed before that.
    /// </summary>
    SpriteRenderer? preview;
    byte[] image = [];

    /// <summary>The player has just taken it from his phone's pictures, to spray it.</summary>
    string photo = "";
    float scale, angle;

    /// <summary>Of the last frame with two fingers: from the one to the other.</summary>
    Vector2 betweenFingers;
    /// <summary>
    /// Set when a finger comes down beside the interface, so the touch that chose a tile cannot
    /// place the picture as well.
    /// </summary>
    bool mayTap;

    void PrepareToSpray()
    {
        library = new();
        // Whether this object is active is also the record of whether a picture is being placed.
        placing = new SceneObject("Graffiti placing", Transform) { Active = false }.Add<Window>();
        placing.TakesKeys = true;
    }

    void ReadInput()
    {
        // Comes before the tests below, so the folder is followed even where spraying is not
        // possible.
        library!.Update(Plugin, LibraryChanged);
        bool canSpray = SceneList.Current.Name != MainMenuManager.Scene && Camera.Main != null;
        if (!canSpray) StopSpraying();
        else if (picker is { IsOpen: true } open)
        {
            if (open.GetKeyDown(Controls.Graffiti)) StopSpraying();
        }
        else if (!placing.Owner.Active)
        {
            if (QVInput.GetKeyDown(Controls.Graffiti)) OpenPicker();
        }
        else if (placing.GetKeyDown(Key.Escape) || placing.GetKeyDown(Controls.Graffiti)) StopSpraying();
        else if (preview != null) MovePicture(preview);
    }

    void OpenPicker()
    {
        // Made at the first opening and filled at once, since LibraryChanged had no picker to fill
        // until then.
        if (picker == null)
        {
            picker = new(Transform, Choose, StopSpraying, PickPhoto);
            picker.Show(library!);
        }
        picker.Open();
    }

    void LibraryChanged()
    {
        picker?.Show(library!);
        // A photo is chosen only after the library has read its file, and only while the picker is
        // still open.
        if (picker is not { IsOpen: true } || library!.Images.FirstOrDefault(image => image.File == photo) is not { } picked) return;
        photo = "";
        Choose(picked);
    }

    void PickPhoto()
    {
        // Both limits lie below the library's own, 1280 pixels and 1048576 bytes, so a photo
        // within them is not turned away there for its size.
        const int mostPixels = 1024, mostBytes = 1_000_000;
        if (QVAndroidHelper.PickerBusy) return;
        QVAndroidHelper.PickImage(library!.Folder, mostPixels, mostBytes, file =>
        {
            photo = file ?? "";
            library.Refresh();
        });
    }

    void StopSpraying()
    {
        if (library == null) return;
        picker?.Close();
        if (preview != null)
        {
            // Place clears the sprite when it hands it over, so only one that is still the
            // preview's own is freed.
            preview.Sprite?.Free();
            preview.Owner.Remove();
            preview = null;
        }
        SetPlacing(false);
    }

    void Choose(LibraryImage chosen)
    {
        picker!.Close();
        (image, scale, angle, mayTap) = (chosen.Image, 1, 0, false);
        // Asked anew for each picture, so that changed key bindings count.
        placing.LeavesKeys = [.. walking.Select(KeyBindings.Of)];
        SetPlacing(true);
        Plugin.Beside(() => ToSprite(chosen.Image), picture =>
        {
            // The sprite may come too late: placing has ended, another picture was chosen, or the
            // same one was chosen twice and has its preview. Nobody else holds it then, so it is
            // freed here.
            if (!placing.Owner.Active || image != chosen.Image || preview != null)
            {
                picture.Free();
                return;
            }
            preview = new SceneObject("Graffiti preview").Add<SpriteRenderer>();
            (preview.Sprite, preview.SortingLayer, preview.Order, preview.Color) = (picture, SortingLayer.Background, TopOrder + 1, Engine.Graphics.Color.White.WithAlpha(0.65f));
        }, VornakMultiplayerPlugin.LogInfo);
    }

    void SetPlacing(bool isPlacing)
    {
        placing.Owner.Active = isPlacing;
        picker?.ShowHint(isPlacing);
        // The weapon doesn't follow the pointer meanwhile.
        if (PlayerScript.player is { } player) player.crossLine.IsHidden = isPlacing;
    }

    void MovePicture(SpriteRenderer picture)
    {
        ReadOnlySpan<Touch> fingers = Touches.All;
        // Must come before the pose is set: fingers move the virtual mouse, whose position the
        // next line reads, and both ways change angle and scale.
        bool isDone = fingers.Length > 0 ? ReadFingers(fingers) : ReadMouse();
        picture.Transform.SetPose(Camera.Main!.ScreenToWorld(QVInput.mousePosition), angle);
        picture.Transform.LocalScale = new(scale);
        if (isDone) Place(picture);
    }

    /// <summary>Whether the picture shall stay there.</summary>
    bool ReadMouse()
    {
        // With a wheel of 2 the size grows by 1.1 * 1.1 = 1.21, or with Shift the angle by 15
        // degrees. At rest the factor is 1 and nothing changes.
        float wheel = placing.Wheel.Y;
        if (placing.GetKey(Key.LeftShift) || placing.GetKey(Key.RightShift)) angle += wheel * TurnStep;
        else Resize(MathF.Pow(ScaleStep, wheel));
        return placing.GetKeyDown(Key.Mouse0) && !Pointer.IsOverInterface;
    }

    /// <summary>One finger moves it, and it stays where the finger leaves; two size and turn it.</summary>
    bool ReadFingers(ReadOnlySpan<Touch> fingers)
    {
        Touch first = fingers[0];
        if (fingers.Length > 1)
        {
            Vector2 before = betweenFingers, now = fingers[1].Position - first.Position;
            (betweenFingers, mayTap) = (now, false);
            // The first frame with two fingers has nothing to compare with and is only noted.
            // Later, fingers going from 100 to 150 apart enlarge by 1.5; the limit also avoids
            // dividing by almost nothing.
            if (before.Length() > 1 && now.Length() > 1)
            {
                Resize(now.Length() / before.Length());
                angle += Angles.Between(Angles.Of(before), Angles.Of(now));
            }
            MoveTo(first.Position + now / 2);
            return false;
        }
        betweenFingers = default;
        bool isOnPicture = !QVInput.IsUiPointer(first.Finger) && !Pointer.IsOver(first.Finger);
        // Two fingers have cleared this, so lifting them one after the other places nothing; it
        // takes a new touch.
        if (first.Phase == TouchPhase.Began) mayTap = isOnPicture;
        if (!mayTap || !isOnPicture) return false;
        MoveTo(first.Position);
        return first.Phase == TouchPhase.Ended;

        static void MoveTo(Vector2 place) => QVInput.SetVirtualMousePosition(place.X, place.Y);
    }

    /// <summary>
    /// Keeps to the range that GraffitiPacket.IsValid accepts.
    /// </summary>
    void Resize(float by) => scale = Math.Clamp(scale * by, GraffitiPacket.LeastScale, GraffitiPacket.MostScale);

    void Place(SpriteRenderer picture)
    {
        ushort owner = MultiplayerSession.IsInLobby ? MultiplayerSession.LocalPeerId : Nobody;
        // The upper bound is excluded and the lower is 1, so the id is never 0, which IsValid
        // would refuse.
        uint id = (uint)Random.Shared.NextInt64(1, uint.MaxValue);
        GraffitiPacket spray = new(MultiplayerSession.CurrentSceneEpoch, owner, id, picture.Transform.Position, scale, Angles.Between(0, angle), image);
        Add(spray, picture.Sprite!);
        Remember(spray);
        // The sprite now belongs to the placed picture; left here, StopSpraying would free it
        // while it is shown.
        picture.Sprite = null;
        // A client sends to the host alone, the host to all peers.
        if (MultiplayerSession.IsInLobby) Send(spray, MultiplayerSession.IsHosting ? MultiplayerSession.PeerIds() : [MultiplayerSession.HostPeerId]);
        StopSpraying();
    }
}
