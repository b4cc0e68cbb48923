/*
 * Builds a dialog with the library's pictures and a separate hint line, both on one canvas, and
 * reports what the player does through the callbacks given to the constructor. Show fills the list
 * and must be called again whenever the library changes. The dialog's close button merely closes
 * it, while the one on the hint calls stop.
 */
using Vornak.Engine.Input;
using Vornak.Engine.Interface;
using Vornak.Mobile;

namespace Vornak.Online;

/// <summary>The window in which the player chooses what he sprays, and the line that tells him how to place it.</summary>
sealed class GraffitiPicker
{
    /// <summary>Over the names of players.</summary>
    const int Order = 30600;

    /// <summary>
    /// Seven steps of 118 make 826, which fits the list's width of 860.
    /// </summary>
    const int InALine = 7;
    const float Width = 900, Height = 760, Step = 118;

    readonly Action<LibraryImage> choose;
    readonly Dialog dialog;
    readonly Transform list;
    readonly Label empty, folder;
    readonly Box hint;

    /// <param name="stop">Nothing shall be placed after all.</param>
    /// <param name="pick">Another picture, from the phone's own.</param>
    public GraffitiPicker(Transform parent, Action<LibraryImage> choose, Action stop, Action pick)
    {
        this.choose = choose;
        Canvas canvas = new SceneObject("Graffiti interface", parent).Add<Canvas>();
        canvas.Order = Order;
        dialog = Dialog.Create(canvas.Transform, "GRAFFITI", Width, Height);
        LobbyKit.CreateIconButton(dialog.Panel, "close", Width / 2 - 50, Height / 2 - 42, 36, 36).Clicked.Add(dialog.Close);
        // Offered only where the helper has a picker to open.
        if (QVAndroidHelper.PickerAvailable) LobbyKit.CreateButton(dialog.Panel, "+ PHOTO", -320, Height / 2 - 42, 200, 44).Clicked.Add(pick);
        list = LobbyKit.CreateScrollArea(dialog.Panel, 0, -10, Width - 40, Height - 150);
        empty = LobbyKit.CreateText(dialog.Panel, "NO PICTURES", 0, 0, 600, 40, 18, color: LobbyKit.Dim);
        folder = LobbyKit.CreateText(dialog.Panel, "", 0, -Height / 2 + 32, Width - 60, 30, 13, color: LobbyKit.Dim, tags: false);
        folder.Overflow = TextOverflow.Ellipsis;
        // Hangs on the canvas and not on the dialog's panel, because it is shown while the dialog
        // is closed.
        hint = LobbyKit.CreatePanel(canvas.Transform, 0, 0, 860, 48).Box.Pin(new(0.5f, 0), new(0, 190), new(860, 48));
        LobbyKit.CreateText(hint.Transform, TouchScreen.IsUsed ? "Tap to place  ·  two fingers: size / rotate"
            : "Click to place  ·  wheel: size  ·  Shift and wheel: rotate  ·  Escape: cancel", -20, 0, 800, 40, 16);
        LobbyKit.CreateIconButton(hint.Transform, "close", 402, 0, 36, 36).Clicked.Add(stop);
        hint.Owner.Active = false;
    }

    public bool IsOpen => dialog.IsOpen;
    public bool GetKeyDown(Key key) => dialog.Keys.GetKeyDown(key);
    public void Open() => dialog.Open();
    public void Close() => dialog.Close();
    public void ShowHint(bool isShown) => hint.Owner.Active = isShown;

    public void Show(GraffitiLibrary library)
    {
        // Old rows are hidden before they are removed, so they don't show among the new ones
        // should the removal take effect later.
        for (int i = 0; i < list.ChildCount; i++)
        {
            list.Child(i).Owner.Active = false;
            list.Child(i).Owner.Remove();
        }
        // Tiles are placed as if each row were full: the first stands at (0 - 3) * 118 = -354 and
        // the seventh at 354. A shorter last row therefore starts at the left.
        foreach (LibraryImage[] line in library.Images.Chunk(InALine))
        {
            Transform row = Box.Make("Pictures", list).At(0, 0, Step * InALine, Step).Transform;
            for (int i = 0; i < line.Length; i++) AddPicture(row, line[i], (i - (InALine - 1) / 2f) * Step);
        }
        empty.Owner.Active = library.Images.Count == 0;
        folder.Text = $"PNG and JPEG files in {library.Folder}";
    }

    void AddPicture(Transform row, LibraryImage image, float x)
    {
        Button tile = LobbyKit.CreateButton(row, "", x, 0, 104, 104);
        // The sprite still belongs to the library, which frees it when the file is gone or
        // replaced; the tile must not outlive that.
        WeaponPicker.AddPicture(tile.Transform, 0, 92, 92).Sprite = image.Small;
        tile.Clicked.Add(() => choose(image));
    }
}
