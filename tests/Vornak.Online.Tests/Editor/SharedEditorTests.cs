/*
 * Runs a level editor with its replication while the test plays the other side of the session
 * through packets. Tests of the host call Begin and send edits as peer 2. Most tests of a guest
 * call Visit first; from then on hosts, revision and id are the host's side, and Commit changes
 * that document and tells the editor under test in one step. Results are read from the scene, from
 * the level code the editor writes, or from recovery files. Those files lie in a temporary
 * directory that replaces the static Files.Data for one test and is deleted in Dispose.
 */
using System.Numerics;
using Vornak.Editor;
using Vornak.Engine.Input;
using Vornak.Engine.Interface;
using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;
using Vornak.Game;
using Vornak.Levels;
using Vornak.Net;
using Vornak.Online;
using Vornak.Tests.Players;

namespace Vornak.Tests.Editor;

/// <summary>One editor, whose host or whose guests are the test.</summary>
public sealed class SharedEditorTests : MirrorGame
{
    /// <summary>
    /// Files.Data is static, so the former path is held here and put back in Dispose; otherwise
    /// later tests would write into a deleted directory.
    /// </summary>
    readonly string data = Files.Data;

    public SharedEditorTests()
    {
        Files.Data = Directory.CreateTempSubdirectory("vornak-editor").FullName;
        parts = [new LevelEditorReplication()];
    }

    public override void Dispose()
    {
        base.Dispose();
        // What nobody has confirmed may still be on its way into a file there.
        Assert.True(SpinWait.SpinUntil(TryClean, 10_000));
        Files.Data = data;
    }

    /// <summary>
    /// False means that a file is still in use or has just been added, and SpinUntil calls again
    /// for up to ten seconds of real time.
    /// </summary>
    static bool TryClean()
    {
        try { Directory.Delete(Files.Data, recursive: true); }
        catch (IOException) { return false; }
        return true;
    }

    private protected override string SceneName => "LevelEditor";

    /// <summary>
    /// The level string must be set before the scene loads. No things give an empty string instead
    /// of a written level, and the editor then shows what KeepLevel stored, as the tests of an own
    /// level expect.
    /// </summary>
    private protected override void Enter(LevelPart[] things)
    {
        SceneLoader.Ensure().levelEditString = things.Length == 0 ? "" : new Level { parts = things }.Write();
        SceneList.Load(SceneName);
        Run(0.1f);
        Editor.CloseWarning();
    }

    static LevelEditor Editor => LevelEditor.main!;
    /// <summary>
    /// The id is X cut to a whole number, so crates need different whole X to have different ids.
    /// </summary>
    static LevelPart Crate(float x) => new(new(x, 2), 0, "Building/Crate") { id = (int)x };
    /// <summary>
    /// The same crate as Crate(x), but in the form that packets carry. Y is 2 in both, so the tests
    /// tell things apart by X alone.
    /// </summary>
    static EditorObject Thing(float x) => new(new(x, 2), 0, "Building/Crate", 0, 0, "", Vector2.One, default, Vector2.One);
    /// <summary>
    /// Reads back the code the editor would save, in its order. That can differ from the transforms
    /// in the scene while a thing is still gliding to its place.
    /// </summary>
    static float[] Places => [.. Level.Read(Editor.GetLevelCode(false)).parts.Select(static part => part.pos.X)];

    /// <summary>Of unconfirmed work.</summary>
    static string[] Copies => [.. new DirectoryInfo(Files.Data).GetFiles("*.json", SearchOption.AllDirectories)
        .Select(static file => file.FullName).Where(static file => !file.EndsWith("-confirmed.json", StringComparison.Ordinal))];

    /// <summary>
    /// Waits for a packet of this type and decodes it with the given Read method, which moves the
    /// reader on and so needs it by reference.
    /// </summary>
    T Expect<T>(PacketType type, Reading<T> read)
    {
        (_, PacketReader fields) = others.Expect(type);
        return read(ref fields);
    }

    /// <summary>
    /// Func has no ref parameters, so the Read methods of the packets need a delegate of their own.
    /// </summary>
    delegate T Reading<T>(ref PacketReader reader);

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Whoever_tests_the_level_has_a_body_in_it(bool isHost)
    {
        if (isHost) Begin();
        else BeginAsGuest();
        Run(0.1f);
        Play();
        Assert.True(Own.Owner.IsActive);
    }

    // ---- The host ----

    [Fact]
    public void Whom_the_host_lets_builds_in_his_level_and_nobody_else()
    {
        Begin(Crate(1), Crate(2));
        Join(2);
        // The answer supplies the epoch, session, revision and object versions that the later
        // edits have to name.
        others.Tell(2, new EditorSnapshotRequestPacket(MultiplayerSession.CurrentSceneEpoch));
        Run(0.1f);
        EditorSnapshotPacket level = Expect(PacketType.EditorSnapshot, EditorSnapshotPacket.Read);
        Assert.Equal([1, 2], level.Changes.Select(static c => c.Part!.Position.X));

        int request = 0;
        // Names the revision of the first snapshot each time, though the document moves on. The
        // edits below still pass or fail by the version of the single object they touch.
        void Build(params EditorObjectChange[] changes)
        {
            others.Tell(2, new EditorEditPacket(level.Epoch, level.Session, level.Revision, ++request, null, changes));
            Run(0.2f);
        }
        EditorObjectChange made = new(Guid.NewGuid(), 0, Thing(3));
        Build(made);
        // Peer 2 has no permission yet, so his crate at 3 is missing.
        Assert.Equal([1, 2], Places);
        // Uses request number 1 a second time, with revision 0 and no changes. The same crate must
        // still be accepted afterwards, under request 2.
        others.Tell(2, new EditorEditPacket(level.Epoch, level.Session, 0, request, null, []));
        LevelEditorReplication.SharedDocument!.ToLevel();
        parts.OfType<LevelEditorReplication>().Single().SetAllowedEditors([2, 77]);
        // 77 never joined, so of the two ids just 2 remains.
        Assert.Equal([(ushort)2], LevelEditorReplication.SharedDocument!.AllowedEditors);
        Build(made);
        Assert.Equal([1, 2, 3], Places);
        // A change without a part removes the object: crate 1 goes and crate 2 moves to 5, which
        // leaves 5 and 3.
        Build(level.Changes[0] with { Part = null }, level.Changes[1] with { Part = level.Changes[1].Part! with { Position = new(5, 2) } });
        Assert.Equal([5, 3], Places);

        // What was changed since he saw it, what is no part of a level, and what nobody could see.
        Build(level.Changes[1] with { Part = Thing(7) });
        Build(new EditorObjectChange(Guid.NewGuid(), 0, Thing(8) with { Path = "../Enemies/BaseEnemy" }));
        Assert.Equal([5, 3], Places);
        Build(new EditorObjectChange(Guid.NewGuid(), 0, Thing(float.MaxValue) with { Scale = new(1e30f) }));
        // A place out of range is not refused but limited: float.MaxValue becomes 100000.
        Assert.Equal(100_000, Places[2]);

        // More than players may send elsewhere; and what he builds next comes too.
        Build(new EditorObjectChange(Guid.NewGuid(), 0, Thing(9) with { Team = new('한', 200_000) }));
        Build(new EditorObjectChange(Guid.NewGuid(), 0, Thing(10)));
        // The first three places are 5, 3 and 100000. The thing at 9 has a team name of 200000
        // letters, each three bytes in UTF-8, and must not hold up the one at 10.
        Assert.Equal([9, 10], Places[3..]);
        Run(1);
        // The last change added an object, so its version is the document's revision. A higher
        // revision would mean that commits were made in the idle second without any change.
        Assert.Equal(LevelEditorReplication.SharedDocument!.Revision, LevelEditorReplication.SharedDocument!.Objects.Values.Max(static known => known.Version));
    }

    /// <summary>
    /// Fills the toolbar, the message line and the permission window with very wide texts at three
    /// window sizes, then uses the window once by mouse and keyboard.
    /// </summary>
    [Theory]
    [InlineData(1280, 720)]
    [InlineData(1024, 768)]
    [InlineData(800, 450)]
    public void Names_and_messages_have_room(int width, int height)
    {
        GameWindow.Size = new(width, height);
        Begin(Crate(1));
        foreach (ushort guest in (ushort[])[2, 3])
        {
            Join(guest);
            others.Tell(guest, new HelloPacket(new('W', 32)));
        }
        Editor.SetInfoText($"Unconfirmed edits backed up: /home/wanderer/.local/share/Vornak/MultiplayerEditorRecovery/20261225-005432-097-{Guid.NewGuid():N}.json");
        Run(0.1f);
        SceneObject tool = Find.Named("Screen/Tools/Multiplayer Editor Lock")!;
        // Two parents above the button is Screen, so the whole interface of the editor is checked
        // and not just the toolbar.
        Assert.Empty(ShownTexts.FaultsIn(tool.Transform.Parent!.Parent!.Owner));
        ScriptedInput.Click(tool.Transform.PointToWorld(tool.Get<Box>()!.Area.Centre));
        Run(0.1f);
        // Single also fails if the click opened two windows.
        SceneObject window = SceneList.Current.Roots.Single(static root => root.Name == "Editor Permissions");
        Assert.True(window.IsActive);
        Assert.Empty(ShownTexts.FaultsIn(window));
        ScriptedInput.Click(Find.All<Label>().First(static label => label.Text == "Allow All").Transform.Position);
        Run(0.2f);
        // Allow All gives access to the two guests; the host himself is not in the list.
        Assert.Equal([2, 3], LevelEditorReplication.SharedDocument!.AllowedEditors);
        ScriptedInput.Tap(Key.Escape);
        Run(0.1f);
        Assert.False(window.IsActive);
    }

    // ---- Damaged, forged and outdated packets ----

    readonly record struct Forged(PacketType Type, byte[] Bytes) : IGamePacket
    {
        public DeliverySettings Settings => default;
        public void Write(ref PacketWriter writer) => writer.WriteBytes(Bytes);
    }

    /// <summary>
    /// With a frame after every 50 packets this makes 400 short runs, about eight seconds of game
    /// time.
    /// </summary>
    const int Forgeries = 20_000;

    /// <summary>Each time some bytes are others, or missing.</summary>
    void Forge(ushort sender, params IGamePacket[] packets)
    {
        // Each packet is written once, and every forgery starts from these bytes.
        byte[][] originals = [.. packets.Select(static packet =>
        {
            PacketWriter writer = new(64);
            packet.Write(ref writer);
            return writer.ToArray();
        })];
        // The fixed seed repeats the same choices in each run, although new Guids in the packets
        // make some of the bytes differ.
        Random random = new(1);
        for (int i = 0; i < Forgeries; i++)
        {
            int which = random.Next(packets.Length);
            // A copy, so that damage does not add up from one forgery to the next.
            byte[] bytes = [.. originals[which]];
            // Next(4) gives 0 to 3 and the loop includes 0, so one to four bytes are overwritten;
            // one may happen to get its old value.
            for (int changes = random.Next(4); changes >= 0; changes--) bytes[random.Next(bytes.Length)] = (byte)random.Next(256);
            // One in four is also cut short, to any length from nothing to one byte less than the
            // whole.
            others.Send(sender, new Forged(packets[which].Type, random.Next(4) == 0 ? bytes[..random.Next(bytes.Length)] : bytes));
            if (i % 50 == 0) Run(0.02f);
        }
        Run(1);
    }

    [Fact]
    public void A_player_who_may_not_build_changes_nothing_and_ends_nothing()
    {
        Begin(Crate(1), Crate(2));
        Join(2);
        Run(0.2f);
        using Complaints complaints = new(LogKind.Error);
        EditorDocument level = LevelEditorReplication.SharedDocument!;
        int epoch = MultiplayerSession.CurrentSceneEpoch;
        // Removes both crates and adds a third, so accepting any part of it would show in Places.
        EditorObjectChange[] changes = [.. level.Objects.Values.Select(static known => known with { Part = null }), new(Guid.NewGuid(), 0, Thing(3))];
        Forge(2,
            new EditorEditPacket(epoch, level.Session, level.Revision, 1, new EditorEnvironment(9, default, true), changes), new EditorSnapshotRequestPacket(epoch),
            new EditorCursorPacket(2, 1, default, NetworkWireId.FromString("Enemies/BaseEnemy"), true), new EditorCloseReadyPacket(epoch, level.Session, 1, 1, new('x', 44), true),
            level.Snapshot(epoch), new EditorClosePacket(epoch, level.Session, 1, true));
        // The packets name the current epoch and session, so they cannot all fail as outdated.
        // Some are of the host's kind, such as the snapshot and the closing, and from a guest they
        // must have no effect either: CanEdit stays true.
        Assert.Equal([1, 2], Places);
        Assert.Empty(complaints);
        Assert.True(LevelEditorReplication.CanEdit);
    }

    [Fact]
    public void A_guest_has_the_hosts_level_again_whatever_came_in_his_name()
    {
        Visit();
        using Complaints complaints = new(LogKind.Error);
        Commit(0, null, hosts.AllowedEditors, new EditorObjectChange(Guid.NewGuid(), 0, Thing(2)));
        // hosts does not get this change, so the checksum in the packet is that of the state
        // before it.
        EditorCommitPacket next = new(1, hosts.Session, revision + 1, 0, Host, hosts.AllowedEditors, hosts.Checksum(), null, [new(id, revision + 1, Thing(5))]);
        Forge(Host, next, hosts.Snapshot(1), new EditorChecksumPacket(1, hosts.Session, revision, hosts.Checksum()), next with { Epoch = 0 });
        // The next commit is numbered 1001 above the last regular one, far from what the guest
        // could expect next.
        revision += 1000;
        Commit(0, null, hosts.AllowedEditors, new EditorObjectChange(id, 0, Thing(7)));
        // The flood may have left no room for a single datagram.
        Until(() =>
        {
            others.Send(Host, hosts.Snapshot(1));
            return Places is [7, 2];
        });
        // Equal checksums cover more than the places do: damage to any other field that the
        // checksum includes would show here.
        Assert.Equal((hosts.Checksum(), true), (LevelEditorReplication.SharedDocument!.Checksum(), LevelEditorReplication.CanEdit));
        Assert.Empty(complaints);
    }

    // ---- A guest ----

    readonly EditorDocument hosts = new();
    /// <summary>
    /// Number of the last commit. Visit leaves it at 1, and the versions expected in the tests
    /// count on from there.
    /// </summary>
    int revision;

    /// <summary>
    /// A request above 0 confirms that edit of the guest and names him as the author; 0 is a change
    /// by the host himself. The list of allowed editors replaces the former one, so each call must
    /// repeat it.
    /// </summary>
    void Commit(int request, EditorEnvironment? light, ushort[] allowed, params EditorObjectChange[] changes)
    {
        EditorCommitPacket commit = new(1, hosts.Session, ++revision, request, request > 0 ? MultiplayerSession.LocalPeerId : Host, allowed, "", light,
            [.. changes.Select(change => change with { Version = revision })]);
        // The checksum describes the document after the change, so hosts has to apply the commit
        // before it can be filled in and sent.
        hosts.Apply(commit);
        others.Tell(Host, commit with { Checksum = hosts.Checksum() });
    }

    /// <summary>
    /// Identity of the one crate, by which all changes in the tests of a guest refer to the same
    /// object.
    /// </summary>
    readonly Guid id = Guid.NewGuid();

    /// <summary>In a level with one crate, in which he may build.</summary>
    void Visit(params LevelPart[] own)
    {
        BeginAsGuest(own);
        others.Send(Host, new SettingsPacket());
        Until(static () => MultiplayerSession.LobbySettingsReceived);
        Run(0.2f);
        Expect(PacketType.EditorSnapshotRequest, EditorSnapshotRequestPacket.Read);
        // Revision 1 goes out before the guest has any level; the snapshot after it brings the
        // same state whole.
        Commit(0, new EditorEnvironment(1, Engine.Graphics.Color.White, false), [MultiplayerSession.LocalPeerId], new EditorObjectChange(id, 0, Thing(1)));
        others.Tell(Host, hosts.Snapshot(1));
        Run(0.1f);
        Assert.Equal([1], Places);
    }

    /// <summary>
    /// Holds while the level has a single thing; with more, this is the first of them.
    /// </summary>
    SceneObject Only => Editor.Transform.Child(0).Owner;

    /// <summary>
    /// Follows one crate through a merge, a confirmation during further work and a real conflict.
    /// The guest's requests are 1, 2 and 3, the host's revisions 2, 3 and 4.
    /// </summary>
    [Fact]
    public void Both_change_one_thing_and_keep_both()
    {
        Visit();
        Only.Transform.Position = new(4, 2);
        Run(0.2f);
        EditorEditPacket edit = Expect(PacketType.EditorEdit, EditorEditPacket.Read);
        Assert.Equal(4, Assert.Single(edit.Changes).Part!.Position.X);

        // The host has turned it before that came. He takes both, while the guest goes on.
        EditorObject both = Thing(4) with { Rotation = 90 };
        Commit(0, null, hosts.AllowedEditors, new EditorObjectChange(id, 0, Thing(1) with { Rotation = 90 }));
        Run(0.2f);
        // The guest's move to 4 is still unconfirmed and stays, while the host's rotation is
        // added, as they concern different values.
        Assert.Equal((4, 90), (Only.Transform.Position.X, Only.Transform.Angle));
        Only.Transform.Position = new(6, 2);
        Commit(edit.Request, null, hosts.AllowedEditors, new EditorObjectChange(id, 0, both));
        Run(0.2f);
        // The confirmation says 4, but the guest has gone on to 6 meanwhile and must not be pulled
        // back.
        Assert.Equal((6, 90), (Only.Transform.Position.X, Only.Transform.Angle));
        edit = Expect(PacketType.EditorEdit, EditorEditPacket.Read);
        // Version 3 is the revision of the confirming commit, so the second edit builds on what
        // the host has accepted.
        Assert.Equal((6, 90, 3, 2), (edit.Changes[0].Part!.Position.X, edit.Changes[0].Part!.Rotation, edit.Changes[0].Version, edit.Request));
        Assert.Empty(Copies);

        // Both have moved it: the host's place stays, the guest's is in a file, and he can go on at once.
        Commit(0, null, hosts.AllowedEditors, new EditorObjectChange(id, 0, both with { Position = new(9, 2) }));
        Run(0.5f);
        Assert.Equal(9, Only.Transform.Position.X);
        // From the common place 4 the guest went to 6 and the host to 9. One value cannot hold
        // both, so 6 is found in the single recovery file.
        Assert.Equal(6, Level.Read(File.ReadAllText(Assert.Single(Copies))).parts[0].pos.X);
        Only.Transform.Position = new(7, 2);
        Run(0.2f);
        Assert.Equal(3, Expect(PacketType.EditorEdit, EditorEditPacket.Read).Request);
    }

    [Fact]
    public void The_whole_level_comes_again_only_where_a_change_stays_away()
    {
        Visit();
        Run(1.5f);
        // Announces a revision that the guest has not received.
        others.Tell(Host, new EditorChecksumPacket(1, hosts.Session, revision + 1, hosts.Checksum()));
        Run(2);
        // After two seconds the missing commit may still be on its way, so nothing is asked for
        // yet; after three and a half the snapshot is requested.
        Assert.False(others.HasCome(PacketType.EditorSnapshotRequest));
        Run(1.5f);
        Expect(PacketType.EditorSnapshotRequest, EditorSnapshotRequestPacket.Read);
    }

    [Fact]
    public void What_the_host_drags_glides_and_can_be_taken_on_its_way()
    {
        Visit();
        Commit(0, null, hosts.AllowedEditors, new EditorObjectChange(id, 0, Thing(5)));
        Run(0.02f);
        // One short frame after the commit the crate is between its old place 1 and its new place
        // 5.
        Assert.InRange(Only.Transform.Position.X, 1, 4.9f);
        Only.Transform.Angle = 90;
        Run(0.2f);
        Assert.Equal((5, 90), (Only.Transform.Position.X, Only.Transform.Angle));
        EditorObject told = Expect(PacketType.EditorEdit, EditorEditPacket.Read).Changes[0].Part!;
        // The edit made during the glide names the target 5, not the point where the crate was
        // when it was turned.
        Assert.Equal((5, 90), (told.Position.X, told.Rotation));

        // Whoever writes the level meanwhile writes where it is to be.
        Commit(0, null, hosts.AllowedEditors, new EditorObjectChange(id, 0, Thing(9)));
        Run(0.02f);
        Assert.Equal([9], Places);
    }

    [Fact]
    public void Who_may_build_no_more_has_his_work_in_a_file_and_gets_it_back_with_his_access()
    {
        Visit();
        Only.Transform.Position = new(4, 2);
        // Stands for a drag in progress, which has to end when the access is lost.
        Editor.hasGrabPos = true;
        Commit(0, null, []);
        Run(0.1f);
        // The crate is back at the host's place 1, and the move to 4 is in the file checked below.
        Assert.Equal((1, false, false), (Only.Transform.Position.X, Editor.hasGrabPos, LevelEditorReplication.CanEdit));
        Assert.StartsWith("Unconfirmed edits backed up: ", Editor.infoText.Text);
        Assert.Equal(4, Assert.Single(Level.Read(File.ReadAllText(Assert.Single(Copies))).parts).pos.X);
        Editor.ClearAll();
        // Without access ClearAll leaves the crate where it is.
        Assert.Single(Places);

        Commit(0, null, [MultiplayerSession.LocalPeerId], new EditorObjectChange(id, 0, Thing(1) with { Rotation = 90 }));
        Run(0.1f);
        // The saved move to 4 returns by itself and is joined with the rotation the host made in
        // between.
        Assert.Equal((4, 90), (Only.Transform.Position.X, Only.Transform.Angle));
    }

    [Fact]
    public void Before_the_host_closes_the_editor_he_hears_when_nothing_is_on_its_way()
    {
        Visit();
        Only.Transform.Position = new(4, 2);
        EditorClosePacket close = new(1, hosts.Session, 1, true);
        others.Tell(Host, close);
        Run(0.2f);
        // New changes are barred at once, but the move made before must still be sent and
        // confirmed.
        Assert.False(LevelEditorReplication.CanEdit);
        EditorEditPacket edit = Expect(PacketType.EditorEdit, EditorEditPacket.Read);
        Commit(edit.Request, null, hosts.AllowedEditors, edit.Changes);
        Run(1.5f);
        EditorCloseReadyPacket answer = Expect(PacketType.EditorCloseReady, EditorCloseReadyPacket.Read);
        // The answer repeats the number of the closing, 1, and names revision 2 with its checksum,
        // by which the host can tell that both have the same level.
        Assert.Equal(new(1, hosts.Session, 1, revision, hosts.Checksum(), false), answer);
        others.Tell(Host, close with { Closing = false });
        Run(0.1f);
        Assert.True(LevelEditorReplication.CanEdit);
    }

    [Fact]
    public void Where_no_file_can_be_written_the_work_is_in_the_clipboard()
    {
        // A file with the name of the recovery directory keeps that directory from being created.
        File.WriteAllText(Path.Combine(Files.Data, "MultiplayerEditorRecovery"), "");
        Visit();
        Only.Transform.Position = new(4, 2);
        MultiplayerSession.Shutdown();
        Run(0.1f);
        Assert.Equal(4, Level.Read(Compression.Decompress(Clipboard.Text)).parts[0].pos.X);
        Assert.True(LevelEditorReplication.CanEdit);
    }

    [Fact]
    public void Whoever_builds_reads_that_the_host_is_silent()
    {
        Visit();
        HostSpeed speed = new SceneObject("Hud").Add<HostSpeed>();
        long later = Clock.Now + 10 * TimeSpan.TicksPerSecond;
        speed.Warn(later);
        // The time passed is ten seconds ahead of now. Either number is accepted, because the
        // exact moment of the last packet is not fixed.
        Assert.Matches("^The host does not answer. Back to the menu in (19|20)$", Editor.infoText.Text);
        Editor.SetInfoText("Level copied to clipboard.");
        speed.Warn(later);
        // A repeated warning at the same time does not cover a newer message.
        Assert.Equal("Level copied to clipboard.", Editor.infoText.Text);
    }

    [Theory]
    [InlineData("leaves the lobby")]
    [InlineData("goes to the menu")]
    [InlineData("ends the game")]
    public void Whoever_leaves_the_common_editor_has_the_level_as_it_was_last(string how)
    {
        Visit();
        Commit(0, null, hosts.AllowedEditors, new EditorObjectChange(id, 0, Thing(5)));
        Run(0.1f);
        if (how == "leaves the lobby") MultiplayerSession.Shutdown();
        else if (how == "goes to the menu") Editor.BackToMenu();
        else LevelEditorReplication.PrepareToQuit();
        // Looks before another frame runs. A game that ends has no later frame, so there the file
        // must be complete on return; the other two ways may finish it afterwards.
        bool isWritten = HasCopy();
        Assert.True(isWritten || how != "ends the game");
        Run(2);
        Assert.True(SpinWait.SpinUntil(HasCopy, 5000));

        bool HasCopy()
        {
            string file = Path.Combine(Files.Data, "MultiplayerEditorRecovery", $"{hosts.Session:N}-confirmed.json");
            return File.Exists(file) && Level.Read(File.ReadAllText(file)).parts[0].pos.X == 5;
        }
    }

    /// <summary>Alone.</summary>
    void BuildOwnLevel()
    {
        Enter([]);
        Editor.ClearAll();
        Editor.Place(LevelParts.InEditor("Building/Crate")!, Crate(33));
        // Stores the crate at 33, a place the host's level does not use, so that a later Enter
        // without things shows whether the own level came back.
        Editor.KeepLevel();
    }

    [Fact]
    public void Nobody_waits_for_a_dead_host_to_confirm_his_work_or_to_show_his_level()
    {
        BuildOwnLevel();
        Visit();
        Only.Transform.Position = new(4, 2);
        Run(0.2f);
        Editor.BackToMenu();
        Run(2);
        // The move was sent but not confirmed, so the first attempt to leave still waits for the
        // host.
        Assert.Equal("LevelEditor", SceneList.Current.Name);
        // Waits in real time until the session counts the host as silent; after that leaving no
        // longer depends on him.
        Assert.True(SpinWait.SpinUntil(static () => MultiplayerSession.SecondsLeftForHost(Clock.Now) != null, 10_000));
        Editor.BackToMenu();
        Run(2);
        Assert.Equal("LevelSelect", SceneList.Current.Name);
        Assert.Equal(4, Level.Read(File.ReadAllText(Assert.Single(Copies))).parts[0].pos.X);
        Enter([]);
        Assert.Equal([33], Places);
        Assert.True(LevelEditorReplication.CanEdit);
        // He was not dead.
        Until(() =>
        {
            others.Send(Host, hosts.Snapshot(1));
            return Places is [1];
        });
    }

    [Fact]
    public void A_guest_who_loads_again_brings_no_level_of_his_own()
    {
        Visit(Crate(33));
        Editor.RemovePart(Only);
        Editor.LoadLevel();
        // Loading gives the host's crate again: neither the guest's own crate at 33 nor the gap
        // left by the removal.
        Assert.Equal([1], Places);
    }

    [Fact]
    public void The_own_level_of_a_guest_is_there_again_when_he_builds_alone()
    {
        BuildOwnLevel();
        Visit();
        Editor.BackToMenu();
        Run(2);
        // Nothing is unconfirmed here, so the first attempt leaves, unlike with a dead host.
        Assert.Equal("LevelSelect", SceneList.Current.Name);
        MultiplayerSession.Shutdown();
        Enter([]);
        Assert.Equal([33], Places);
    }
}
