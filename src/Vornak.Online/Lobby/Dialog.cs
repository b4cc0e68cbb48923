using Vornak.Engine.Graphics;
using Vornak.Engine.Input;
using Vornak.Engine.Interface;
using Vornak.Input;

namespace Vornak.Online;

/// <summary>A smaller window over another one, which gets neither clicks nor keys meanwhile. Escape closes it.</summary>
sealed class Dialog : Component
{
    /// <summary>Over the ones that were made before.</summary>
    public static Dialog Create(Transform root, string title, float width, float height)
    {
        Image shade = Box.Make(title, root).Fill().Owner.Add<Image>();
        shade.Color = Color.Black.WithAlpha(0.5f);
        Dialog dialog = shade.Owner.Add<Dialog>();
        dialog.Keys = shade.Owner.Add<Window>();
        dialog.Keys.TakesKeys = true;
        dialog.Panel = LobbyKit.CreatePanel(shade.Transform, 0, 0, width, height).Transform;
        if (title.Length > 0) LobbyKit.CreateText(dialog.Panel, title, 0, height / 2 - 42, width - 120, 44, 24, bold: true);
        shade.Owner.Active = false;
        return dialog;
    }

    public static void CloseAll(Transform root)
    {
        foreach (Dialog dialog in root.Owner.GetAllInChildren<Dialog>()) dialog.Close();
    }

    public Transform Panel { get; private set; } = null!;
    public Window Keys { get; private set; } = null!;
    public bool IsOpen => Owner.Active;

    public void Open() => Owner.Active = true;
    public void Close() => Owner.Active = false;

    protected override void Frame()
    {
        if (Keys.GetKeyDown(Key.Escape)) Close();
    }
}
