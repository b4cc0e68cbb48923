/*
 * Adds a button beside the light switch that tells whether this player may build, and lets the
 * host decide it. InstallLock copies the light button and must run before ShowAccess, which writes
 * to the parts found there. A choice in the permissions window goes to SetAllowedEditors, which
 * commits it and calls ShowAccess again.
 */
using Vornak.Editor;
using Vornak.Engine.Graphics;
using Vornak.Engine.Interface;

namespace Vornak.Online;

// A tool beside "Lighting": the host chooses who may build, and the others see whether they may.
public sealed partial class LevelEditorReplication
{
    const float LockWidth = 136;

    Button? lockButton;
    Label lockCaption = null!;
    Image lockIcon = null!;
    EditorPermissionsUi? permissions;

    void InstallLock(LevelEditor shared)
    {
        SceneObject light = shared.lightSwitch.GetInParents<Button>()!.Owner;
        SceneObject copy = light.Copy(light.Transform.Parent);
        copy.Name = "Multiplayer Editor Lock";
        copy.Transform.SiblingIndex = light.Transform.SiblingIndex + 1;
        lockButton = copy.Get<Button>()!;
        // A new event leaves behind any handlers of the light button, so a click only opens the
        // permissions.
        lockButton.Clicked = new();
        lockButton.Clicked.Add(OpenPermissions);
        copy.Get<Box>()!.Size = copy.Get<Box>()!.Size with { X = LockWidth };
        // Guests read it, and it does nothing.
        foreach (Tint tint in lockButton.Tints) tint.Disabled = tint.Normal;
        lockCaption = copy.GetInChildren<Label>()!;
        lockCaption.Box.Alpha = 1;
        lockIcon = lockCaption.GetInChildren<Image>()!;
        ShowAccess();
    }

    void ShowAccess()
    {
        lockCaption.Text = isHost ? "Edit Access" : document.CanEdit(Self) ? "Editing Allowed" : "Editing Denied";
        // The icon follows the list, not this player: with only peer 7 allowed, another guest
        // reads "Editing Denied" beside the open lock.
        lockIcon.Sprite = Resources.Load<Sprite>(document.AllowedEditors.Length > 0 ? "hud/unlock" : "hud/lock");
        lockButton!.Interactive = isHost;
        permissions?.Refresh(document.AllowedEditors);
    }

    void OpenPermissions()
    {
        if (failed) return;
        permissions ??= new(SetAllowedEditors);
        permissions.Open(document.AllowedEditors);
    }
}
