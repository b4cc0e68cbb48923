namespace Vornak.Tests.Processes;

/// <summary>Three build one level at once, on a line that loses every fifth datagram.</summary>
public sealed class EditorTests
{
    const string BadLine = "--loss 20 --delay 70-130 --seed 1";

    static Player.Workshop Editor(Player player) => player.Sees().Editor!;

    static void AreAlike(Party party, string when, params Player[] all) => party.Until($"all have one level {when}", () =>
    {
        Player.Workshop?[] seen = [.. all.Select(static player => player.Sees().Editor)];
        return seen.All(editor => editor is { IsConfirmed: true } && editor.Sum == seen[0]!.Sum);
    });

    [Fact]
    public void What_three_build_at_once_is_one_level_for_all()
    {
        using Party party = new(BadLine);
        Player[] all = [.. new[] { "Ann", "Bob", "Eve" }.Select(party.Join)];
        (Player ann, Player bob, Player eve) = (all[0], all[1], all[2]);
        ann.Does("create Yard --max-players 5");
        foreach (Player guest in all[1..]) guest.Does("join Yard");
        party.Until("all are in the lobby", () => all.All(p => p.Sees().Names.Count == all.Length));
        ann.Does("scene LevelEditor");
        party.Until("all have the level", () => all.All(p => p.Sees().Editor != null));
        Assert.False(Editor(bob).CanEdit);
        ann.Does("edit allow all");
        party.Until("all may build", () => all.All(p => Editor(p).CanEdit));

        // Every part and prop, at odd places and angles; then nobody does anything, and nothing is told.
        ann.Does("edit palette");
        bob.Does("edit props");
        eve.Does("edit props");
        AreAlike(party, "with all parts", all);
        int revision = Editor(ann).Revision;
        Thread.Sleep(5000);
        Assert.Equal(revision, Editor(ann).Revision);

        // One moves what another turns.
        bob.Does("edit move 3 5 5");
        eve.Does("edit turn 3 40");
        party.Until("both is seen", () => all.All(static p => Editor(p).First[3] == "5 5 40"));

        // All pull at one thing, and nobody gets stuck.
        foreach (Player player in all) player.Does($"edit pull 4 {10 * Array.IndexOf(all, player)} 9");
        Thread.Sleep(5000);
        Assert.InRange(Editor(ann).Revision, revision + 15, int.MaxValue);
        foreach (Player player in all) player.Does("edit rest");
        AreAlike(party, "after all have let go", all);
        int parts = Editor(ann).Parts;
        eve.Does("edit delete 4");
        party.Until("it is gone", () => all.All(p => Editor(p).Parts == parts - 1));

        // The host has them all play it, and whoever could build still can.
        ann.Does("edit test");
        party.Until("all play", () => all.All(p => p.Sees().Bodies.Count == all.Length));
        ann.Does("scene LevelEditor");
        party.Until("all build again", () => all.All(static p => p.Sees().Editor is { CanEdit: true }));
        Assert.All(all, static player => Assert.Equal(0, player.Sees().Errors));
    }
}
