/*
 * Builds a window from a half transparent black shade that fills the root and a panel on top of
 * it. Create puts the Dialog, its key window and its tab order on the shade's object and leaves
 * that inactive; CreateEditor goes through Create and adds a title and a close button. Open and
 * Close merely switch the object on and off, so one dialog can be shown many times and its content
 * stays.
 */
using Vornak.Engine.Graphics;
using Vornak.Engine.Input;
using Vornak.Engine.Interface;
using Vornak.Input;

namespace Vornak.Online;

/// <summary>A smaller window over another one, which gets neither clicks nor keys meanwhile. Escape closes it.</summary>
sealed class Dialog : Component
{
    /// <summary>
    /// Panel and Keys are filled in only here, so a Dialog added to an object by other means would
    /// have neither.
    /// </summary>
    public static Dialog Create(Transform root, string title, float width, float height)
    {
        Image shade = Box.Make("Dialog", root).Fill().Owner.Add<Image>();
        shade.Color = Color.Black.WithAlpha(0.5f);
        Dialog dialog = shade.Owner.Add<Dialog>();
        dialog.Keys = shade.Owner.Add<Window>();
        dialog.Keys.TakesKeys = true;
        shade.Owner.Add<TabOrder>();
        dialog.Panel = LobbyKit.CreatePanel(shade.Transform, 0, 0, width, height).Transform;
        if (title.Length > 0) LobbyKit.CreateText(dialog.Panel, title, 0, height / 2 - 42, width - 120, 44, 24, bold: true);
        shade.Owner.Active = false;
        return dialog;
    }

    /// <summary>With a long title at the left, and a button that closes it without keeping anything.</summary>
    public static Dialog CreateEditor(MultiplayerLobbyUi ui, string name, float width, string closeTip, out Label title)
    {
        const float height = 720;
        if (ui.IsSmall) width = Math.Min(width, SmallScreen.Size.X);
        Dialog dialog = Create(ui.Root, "", width, height);
        dialog.Owner.Name = name;
        // Placed from the panel's middle: at a width of 900 the title is 760 wide around -35,
        // which leaves room for the button at 400.
        title = LobbyKit.CreateText(dialog.Panel, name, -35, height / 2 - 45, width - 140, 36, 22, HorizontalAlignment.Left, bold: true);
        Button close = LobbyKit.CreateIconButton(dialog.Panel, "close", width / 2 - 50, height / 2 - 45, 36, 36);
        close.Clicked.Add(dialog.Close);
        ui.Tooltips.Add(close, closeTip);
        return dialog;
    }

    public Transform Panel { get; private set; } = null!;
    public Window Keys { get; private set; } = null!;
    public bool IsOpen => Owner.Active;

    /// <summary>Over those that are open already.</summary>
    public void Open()
    {
        // Done at each opening, before the panel shows.
        SmallScreen.Shorten(Panel.Owner.Get<Box>()!);
        Transform.SiblingIndex = int.MaxValue;
        Owner.Active = true;
    }

    public void Close() => Owner.Active = false;

    protected override void Frame()
    {
        if (Keys.GetKeyDown(Key.Escape)) Close();
    }
}
