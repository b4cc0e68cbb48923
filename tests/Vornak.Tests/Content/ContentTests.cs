/*
 * Loads the templates and scenes of the game one after another and fails, listing the messages, if
 * the warning collector has caught anything.
 */
using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;
using Vornak.Game;
using Vornak.Levels;

namespace Vornak.Tests.Content;

public sealed class ContentTests
{
    [Fact]
    public void All_content_loads_without_a_warning()
    {
        using Complaints reports = new(LogKind.Warning);
        Resources.Forget();
        foreach (Template template in Resources.LoadAll<Template>("")) _ = template.Model;
        foreach (string scene in SceneList.Names)
        {
            // Set anew for each scene, so that one that reads it finds a valid empty level
            // whatever the last scene left there.
            SceneLoader.Ensure().levelEditString = new Level().Write();
            SceneList.Load(scene);
            Loop.RunFrame(0.02f);
            Assert.Equal(scene, SceneList.Current.Name);
        }
        Assert.True(reports.Count == 0, string.Join("\n", reports));
    }
}
