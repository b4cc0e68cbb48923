/*
 * Tests the shared editor level without a game or network. An EditorDocument is the state agreed
 * on by all and grows by numbered commits, while an EditorDraft holds one player's changes that
 * are not yet taken over. Rebase fits a draft to a newer document on the player's side, and Merge
 * decides on the host's side whether an edit based on an older revision can still be taken. Both
 * compare three states: the common start, the own change and what others have made of it. The last
 * tests cover the checksum and the reading of packets.
 */
using System.Numerics;
using Vornak.Engine.Graphics;
using Vornak.Net;
using Vornak.Online;

namespace Vornak.Tests.Editor;

/// <summary>The shared level by itself: what fits together, and what its packets refuse.</summary>
public sealed class EditorDocumentTests
{
    /// <summary>
    /// Fixed identities of objects; the first one also serves as the identity of the session.
    /// </summary>
    static readonly Guid first = new("00000001-0000-0000-0000-000000000000"), second = new("00000002-0000-0000-0000-000000000000");
    static readonly EditorObject crate = new(new(1, 2), 0, "Building/Crate", 1, 2, "", Vector2.One, default, Vector2.One);

    static EditorCommitPacket Commit(int revision, params EditorObjectChange[] changes) => Commit(revision, null, changes);
    /// <summary>
    /// Stamps each change with the revision of the commit, because a commit with any other version
    /// is refused when read. The 0 that tests pass as a version is therefore overwritten.
    /// </summary>
    static EditorCommitPacket Commit(int revision, EditorEnvironment? light, params EditorObjectChange[] changes) =>
        new(0, first, revision, 0, 1, [3, 5], new('x', 44), light, [.. changes.Select(change => change with { Version = revision })]);

    /// <summary>
    /// Starts from an empty snapshot at revision 0 and applies the commits in the order given, so
    /// their revisions should rise from 1.
    /// </summary>
    static EditorDocument With(params EditorCommitPacket[] commits)
    {
        EditorDocument document = EditorDocument.Restore(new(0, first, 0, 0, [], "", default, []));
        foreach (EditorCommitPacket commit in commits) document.Apply(commit);
        return document;
    }

    /// <summary>
    /// Each differs from the crate in one property. The first two can be combined, while the first
    /// and the last change the same one.
    /// </summary>
    static readonly EditorObject moved = crate with { Position = new(5, 5) }, turned = crate with { Rotation = 90 }, elsewhere = crate with { Position = new(9, 9) };

    /// <summary>
    /// Both sides start from the plain crate, and null means removed. Changes to different
    /// properties are joined and equal ones are no conflict. Where both changed the same thing
    /// differently, the host's stands. A removal only holds if the other side left the object
    /// alone.
    /// </summary>
    public static TheoryData<EditorObject?, EditorObject?, EditorObject?, bool> Changes => new()
    {
        // Own, the host's, what comes of it, and whether something of the own is lost.
        { moved, turned, moved with { Rotation = 90 }, false },
        { moved, moved, moved, false },
        { moved, elsewhere, elsewhere, true },
        { null, crate, null, false },
        { null, turned, turned, true },
        { moved, null, null, true },
    };

    [Theory, MemberData(nameof(Changes))]
    public void Two_change_one_thing(EditorObject? own, EditorObject? hosts, EditorObject? result, bool conflict)
    {
        EditorDocument document = With(Commit(1, new EditorObjectChange(first, 0, crate)));
        EditorDraft draft = new();
        // The draft remembers the crate it started from beside the own version; without that start
        // nobody could tell who changed what.
        draft.Changes.Add(new(first, crate, own));
        document.Apply(Commit(2, new EditorObjectChange(first, 0, hosts)));
        EditorDraft rest = draft.Rebase(document, null, out bool hasConflict);
        // A draft that has nothing left to say drops its change, and then the player sees what the
        // document holds.
        Assert.Equal((result, conflict), (rest.Changes.Count > 0 ? rest.Changes[0].Own : document.Find(first), hasConflict));
    }

    [Fact]
    public void What_the_host_has_taken_over_is_where_later_changes_begin()
    {
        EditorDocument document = With(Commit(1, new EditorObjectChange(first, 0, crate)));
        // Made on revision 1, where the object had version 1.
        EditorEditPacket sent = new(0, first, 1, 1, null, [new(first, 1, moved)]);
        // Meanwhile the player has gone on, and has taken back what he sent.
        foreach (EditorObject now in (EditorObject[])[elsewhere, crate])
        {
            EditorDraft draft = new();
            draft.Changes.Add(new(first, crate, now));
            EditorDocument later = With(Commit(1, new EditorObjectChange(first, 0, crate)), Commit(2, sent.Changes));
            // Passing the sent edit moves the start of the draft from the crate to what the host
            // took over. Measured from the crate, going elsewhere would look like a conflict with
            // the own earlier move, and going back to the crate like no change at all.
            EditorDraft rest = draft.Rebase(later, sent, out bool conflict);
            Assert.Equal((now, false), (Assert.Single(rest.Changes).Own, conflict));
        }
        Assert.Single(document.Objects);
    }

    [Fact]
    public void The_host_takes_what_fits_to_what_others_have_changed_meanwhile()
    {
        // Afterwards the first object is at version 4 and turned, the second at version 2, and the
        // light was last changed in revision 3.
        EditorDocument document = With(
            Commit(1, new EditorObjectChange(first, 0, crate)), Commit(2, new EditorObjectChange(second, 0, crate)), Commit(3, new EditorEnvironment(1, Color.White, true)),
            Commit(4, new EditorObjectChange(first, 0, turned)));
        // Made on version 1, before the turn. The move touches another property, so both are kept.
        Assert.Equal(moved with { Rotation = 90 }, Taken(3, 1, null, new EditorObjectChange(first, 1, moved)));
        // Nobody has touched the second object since version 2, so the change is taken as it is.
        Assert.Equal(moved, Taken(3, 4, null, new EditorObjectChange(second, 2, moved)));
        Assert.NotNull(document.Merge(3, new(0, first, 3, 1, new EditorEnvironment(2, Color.White, true), [])));
        // Both have turned it; he may not build; what he has changed was never so, or is not there.
        Assert.Null(Taken(3, 1, null, new EditorObjectChange(first, 1, crate with { Rotation = 45 })));
        // Only the peers 3 and 5 are allowed to edit, as the commits say.
        Assert.Null(Taken(4, 4, null, new EditorObjectChange(first, 4, moved)));
        // The second object first appeared in revision 2, so it never had a version 1.
        Assert.Null(Taken(3, 4, null, new EditorObjectChange(second, 1, moved)));
        Assert.Null(document.Merge(3, new(0, first, 4, 1, null, [new(new(3, 0, 0, new byte[8]), 0, null)])));
        // The same light is taken on basis 3, but on basis 2 it would overwrite the change that
        // came in revision 3.
        Assert.Null(document.Merge(3, new(0, first, 2, 1, new EditorEnvironment(2, Color.White, true), [])));

        // Gives the part as the host would commit it, or null if the whole edit is refused.
        EditorObject? Taken(ushort peer, int basis, EditorEnvironment? light, EditorObjectChange change) => document.Merge(peer, new(0, first, basis, 1, light, [change]))?[0].Part;
    }

    [Fact]
    public void The_checksum_is_of_all_that_players_see_and_of_no_order()
    {
        EditorObjectChange a = new(first, 0, crate), b = new(second, 0, turned);
        string alike = With(Commit(1, a, b)).Checksum();
        // The same two objects in the other order must give the same checksum.
        Assert.Equal((44, alike), (alike.Length, With(Commit(1, b, a)).Checksum()));
        // Each differs from the first document in one thing: an object missing, a later revision
        // without changes, the light, the place of an object, or who may edit.
        EditorDocument[] others =
        [
            With(Commit(1, a)), With(Commit(1, a, b), Commit(2)), With(Commit(1, new EditorEnvironment(1, default, false), a, b)), With(Commit(1, a, b with { Part = moved })),
            With(Commit(1, a, b) with { AllowedEditors = [3] })
        ];
        // Counting the distinct ones also shows that they differ among themselves, not only from
        // the first.
        Assert.Equal(others.Length + 1, others.Select(static d => d.Checksum()).Append(alike).Distinct().Count());
        // Someone who joins by a snapshot must reach the same checksum as those who applied the
        // commits.
        Assert.Equal(alike, EditorDocument.Restore(Through(With(Commit(1, a, b)).Snapshot(7), EditorSnapshotPacket.Read)).Checksum());
    }

    /// <summary>
    /// Needed because the reader is passed by reference, which Func cannot express.
    /// </summary>
    delegate T Reading<T>(ref PacketReader reader);

    static byte[] Written(IGamePacket packet)
    {
        PacketWriter writer = new(16);
        packet.Write(ref writer);
        return writer.ToArray();
    }

    static T Through<T>(T packet, Reading<T> read) where T : IGamePacket
    {
        PacketReader reader = new(Written(packet));
        T result = read(ref reader);
        // Bytes left over would mean that writing and reading disagree about the fields.
        Assert.Equal(0, reader.Remaining);
        return result;
    }

    [Fact]
    public void Packets_arrive_as_they_were_sent_and_nonsense_is_refused()
    {
        // Letters outside ASCII take more than one byte in UTF-8, so a length counted in
        // characters would show here.
        EditorObjectChange change = new(first, 0, crate with { Team = "Привет" });
        EditorEditPacket edit = new(1, second, 3, 4, new EditorEnvironment(1, Color.White, true), [change, new(second, 2, null)]);
        EditorEditPacket read = Through(edit, EditorEditPacket.Read);
        // Record equality does not look into the list of changes, so it is emptied on both sides
        // here and compared item by item below.
        Assert.Equal(edit with { Changes = [] }, read with { Changes = [] });
        Assert.Equal(edit.Changes, read.Changes);

        EditorCommitPacket commit = Commit(5, change);
        EditorSnapshotPacket snapshot = With(commit).Snapshot(0);
        (IGamePacket, string)[] nonsense =
        [
            (edit with { Request = 0 }, "Missing editor edit request."), (edit with { Session = Guid.Empty }, "Missing editor identity."),
            (edit with { Epoch = -1 }, "Invalid editor revision."), (edit with { Changes = [change, change] }, "Duplicate editor object identity."),
            (edit with { Changes = [new(first, 0, crate with { Path = "" })] }, "Invalid editor object data."),
            (edit with { Changes = [new(first, 0, crate with { Position = new(float.NaN, 0) })] }, "A number is not finite."),
            (commit with { Changes = [change with { Version = 4 }] }, "Invalid editor commit version."), (commit with { Revision = 0, Changes = [] }, "Invalid editor commit version."),
            (commit with { AllowedEditors = [3, 3] }, "Invalid editor permission identity."), (commit with { Checksum = "x" }, "Invalid editor checksum."),
            (snapshot with { Changes = [change] }, "Invalid editor snapshot version."), (snapshot with { Changes = [new(first, 1, null)] }, "Invalid editor snapshot version."),
        ];
        // Each entry spoils one thing in a packet that is otherwise valid. The commit of revision
        // 0 carries no changes, so that it is the revision itself that is refused.
        foreach ((IGamePacket packet, string refusal) in nonsense)
        {
            InvalidDataException error = Assert.Throws<InvalidDataException>(() =>
            {
                PacketReader reader = new(Written(packet));
                // The type of the packet picks its reader, and the cast gives the branches a
                // common type.
                _ = packet switch
                {
                    EditorEditPacket => (IGamePacket)EditorEditPacket.Read(ref reader),
                    EditorCommitPacket => EditorCommitPacket.Read(ref reader),
                    _ => EditorSnapshotPacket.Read(ref reader)
                };
            });
            // The message is compared too, so a packet that is refused for another reason does not
            // pass.
            Assert.Equal(refusal, error.Message);
        }
    }
}
