using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;

namespace Vornak.Tests.Content;

public sealed class ContentTests
{
    [Fact]
    public void AllContentLoadsWithoutAWarning()
    {
        List<string> reports = [];
        void Listen(LogLine line) => reports.Add(line.Text);
        Log.Written += Listen;
        Resources.Forget();
        foreach (Template template in Resources.LoadAll<Template>("")) _ = template.Model;
        foreach (string scene in SceneList.Names)
        {
            SceneList.Load(scene);
            Loop.RunFrame(0.02f);
        }
        SceneList.Open("", static _ => { });
        Log.Written -= Listen;
        Assert.True(reports.Count == 0, string.Join("\n", reports));
    }
}
