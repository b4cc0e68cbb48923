/*
 * Brings a player from a picked lobby into it, by way of one of two dialogs where something must
 * be asked. RequestJoinLobby joins at once on the current server and otherwise asks before
 * changing; ShowPasswordDialog asks for a password and says why the last one was refused. Both put
 * the lobby into pendingLobby before they open a dialog, because the answer takes it from there.
 */
using Vornak.Engine.Interface;

namespace Vornak.Online;

// From a click on a lobby into it, and what must be asked on the way.
public sealed partial class MultiplayerLobbyUi
{
    const int LongestPassword = 128;

    Dialog otherServerDialog = null!, passwordDialog = null!;
    Label passwordMessage = null!;
    InputField passwordField = null!;

    /// <summary>The lobby that a dialog is about.</summary>
    LobbyInfo? pendingLobby;

    void CreateJoinDialogs()
    {
        otherServerDialog = Dialog.Create(Root, "", 580, 240);
        LobbyKit.CreateText(otherServerDialog.Panel, "This lobby is on another server. Would you like to connect?", 0, 30, 520, 100, 22).Wrap = true;
        AddAnswers(otherServerDialog, -72, "Yes", () =>
        {
            otherServerDialog.Close();
            plugin.JoinLobby(pendingLobby!);
        }, "No...");

        passwordDialog = Dialog.Create(Root, "LOBBY PASSWORD", 580, 300);
        passwordMessage = LobbyKit.CreateText(passwordDialog.Panel, "", 0, 50, 520, 54, 16);
        passwordMessage.Wrap = true;
        passwordField = LobbyKit.CreateInput(passwordDialog.Panel, "", 0, -8, 460, 42, LongestPassword);
        passwordField.IsSecret = true;
        passwordField.Submitted.Add(SubmitPassword);
        AddAnswers(passwordDialog, -100, "JOIN", SubmitPassword, "CANCEL");
    }

    /// <summary>
    /// The yes button only runs act, which must close the dialog itself and so may also leave it
    /// open. The no button closes it and does nothing else.
    /// </summary>
    internal static void AddAnswers(Dialog dialog, float y, string yes, Action act, string no)
    {
        LobbyKit.CreateButton(dialog.Panel, yes, -125, y, 210, 44).Clicked.Add(act);
        LobbyKit.CreateButton(dialog.Panel, no, 125, y, 210, 44).Clicked.Add(dialog.Close);
    }

    internal void RequestJoinLobby(LobbyInfo lobby)
    {
        if (!plugin.CanJoinLobby) return;
        if (!plugin.IsLobbyOnAnotherServer(lobby))
        {
            plugin.JoinLobby(lobby);
            return;
        }
        pendingLobby = lobby;
        otherServerDialog.Open();
    }

    /// <param name="refusal">Why the last one did not do; empty before the first.</param>
    internal void ShowPasswordDialog(LobbyInfo lobby, string refusal)
    {
        // Until Create has run there is neither a window nor a dialog to fill.
        if (root == null) return;
        pendingLobby = lobby;
        plugin.visible = true;
        passwordMessage.Text = refusal.Length > 0 ? refusal : "Enter the password to join this lobby.";
        passwordField.SetQuietly("");
        passwordDialog.Open();
        passwordField.Focus();
    }

    void SubmitPassword()
    {
        // An empty password leaves the dialog open for another try. If no lobby can be joined just
        // now nothing happens here either, and Refresh closes the dialog.
        if (!plugin.CanJoinLobby || passwordField.Text.Length == 0) return;
        passwordDialog.Close();
        plugin.JoinLobby(pendingLobby!, passwordField.Text);
    }
}
