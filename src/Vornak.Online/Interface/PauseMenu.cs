using Vornak.Engine.Interface;

namespace Vornak.Online;

/// <summary>What online play adds to the pause menu. Each level has one of its own.</summary>
static class PauseMenu
{
    /// <summary>A button below the others. Pressed, it closes the menu first.</summary>
    /// <param name="stays">It stands above those that come and go, so that a hand finds it.</param>
    public static SceneObject AddButton(GameManager game, string text, Action act, bool stays = false)
    {
        Button resume = game.pauseMenu.GetAllInChildren<Button>(includeInactive: true)
            .First(static button => button.Clicked.Calls.Exists(static call => call.Operation == nameof(GameManager.UnPause)));
        SceneObject button = Resources.Load<Template>("Interface/Button")!.Create(resume.Transform.Parent!);
        button.Name = text;
        if (stays) button.Transform.SiblingIndex = game.pauseMenu.GetAllInChildren<Button>(includeInactive: true).Count(static own => own.Clicked.Calls.Count > 0);
        Label label = button.GetInChildren<Label>(includeInactive: true)!;
        (label.Text, label.UpperCase) = (text, true);
        button.Get<Button>()!.Clicked.Add(() =>
        {
            game.UnPause();
            act();
        });
        return button;
    }
}
