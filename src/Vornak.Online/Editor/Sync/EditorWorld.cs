using Vornak.Editor;
using Vornak.Engine.Graphics;
using Vornak.Levels;

namespace Vornak.Online;

/// <summary>The editor's things and the states that stand for them. At rest a look at all of them allocates nothing.</summary>
sealed class EditorWorld(LevelEditor editor)
{
    sealed class Thing(Guid id, SceneObject placed)
    {
        public readonly Guid Id = id;
        public readonly SceneObject Object = placed;
        readonly LevelPartGame part = placed.Get<LevelPartGame>()!;
        readonly SpriteRenderer? picture = placed.Get<SpriteRenderer>() is { Tiled: true } tiled ? tiled : null;

        public EditorObject? State;
        public int SeenIn;

        /// <summary>Seconds from one place to the next: as long as they took, within reason.</summary>
        const double ShortestGlide = 0.05, LongestGlide = 0.4;

        (Vector2 Place, float Angle) from, to;
        double told, duration;
        bool isGliding;

        // As it stands there. The state keeps the numbers as they were told, whatever the scene makes of them.
        Vector2 position, size, scale;
        float angle;

        /// <summary>It was given this state.</summary>
        public void Take(EditorObject state)
        {
            State = state;
            isGliding = false;
            NotePlace();
        }

        void NotePlace()
        {
            Transform place = Object.Transform;
            (position, angle, scale, size) = (place.Position, place.Angle, place.LocalScale, picture?.Size ?? default);
        }

        /// <summary>It has its new state, and goes there before the player's eyes from where he saw it.</summary>
        public void GlideFrom(Vector2 place, float turn, double now)
        {
            duration = Math.Clamp(now - told, ShortestGlide, LongestGlide);
            (from, to, told, isGliding) = ((place, turn), (position, angle), now, true);
            Glide(now);
        }

        /// <summary>False when it has arrived, or this player has taken hold of it.</summary>
        public bool Glide(double now)
        {
            Transform place = Object.Transform;
            if (isGliding && (place.Position != position || place.Angle != angle)) Settle();
            if (!isGliding) return false;
            float share = (float)Math.Clamp((now - told) / duration, 0, 1);
            // Exactly there in the end: what is written is read from here.
            if (share == 1) place.SetPose(to.Place, to.Angle);
            else place.SetPose(Vector2.Lerp(from.Place, to.Place, share), Angles.Lerp(from.Angle, to.Angle, share));
            (position, angle) = (place.Position, place.Angle);
            return isGliding = share < 1;
        }

        /// <summary>What this player leaves alone, place or angle, is where it was going.</summary>
        void Settle()
        {
            Transform place = Object.Transform;
            isGliding = false;
            if (place.Position == position) position = place.Position = to.Place;
            if (place.Angle != angle) return;
            place.Angle = to.Angle;
            angle = place.Angle;
        }

        /// <summary>What the player has made of it.</summary>
        public void Read()
        {
            Transform place = Object.Transform;
            LevelPart record = part.part;
            bool isNew = State == null, isMoved = isNew || place.Position != position, isTurned = isNew || place.Angle != angle;
            bool isResized = isNew || (picture?.Size ?? default) != size, isScaled = isNew || place.LocalScale != scale;
            if (!isMoved && !isTurned && !isResized && !isScaled && record.id == State!.Id && record.activId == State.ActivId && record.force == State.Force
                && record.team == State.Team && record.path == State.Path && (picture != null || record.size == State.Size)) return;
            if (isGliding && (isMoved || isTurned)) Settle();
            State = new(
                isMoved ? place.Position : State!.Position,
                isTurned ? MathF.Round(place.Angle, 3) % 360 : State!.Rotation,
                record.path, record.id, record.activId, record.team ?? "",
                picture == null ? record.size : isResized ? picture.Size : State!.Size,
                record.force,
                isScaled ? place.LocalScale : State!.Scale);
            NotePlace();
        }
    }

    const float MostScale = 100;

    readonly Dictionary<SceneObject, Thing> byObject = [];
    readonly Dictionary<Guid, Thing> byId = [];
    readonly List<Thing> gliding = [];
    int look;
    DateTimeOffset lastMade;

    /// <summary>In the order in which things are made: that of their levels.</summary>
    Guid NewId()
    {
        DateTimeOffset now = DateTimeOffset.UtcNow, next = lastMade.AddMilliseconds(1);
        return Guid.CreateVersion7(lastMade = now > next ? now : next);
    }

    /// <summary>Finds what was made, changed and removed since the last look.</summary>
    void Look()
    {
        look++;
        Transform all = editor.Transform;
        int seen = 0;
        for (int i = 0; i < all.ChildCount; i++)
        {
            SceneObject placed = all.Child(i).Owner;
            if (!byObject.TryGetValue(placed, out Thing? thing))
            {
                if (placed.Get<LevelPartGame>() == null) continue;
                thing = Know(NewId(), placed);
            }
            thing.Read();
            thing.SeenIn = look;
            seen++;
        }
        if (seen == byObject.Count) return;
        foreach (Thing gone in byObject.Values)
            if (gone.SeenIn != look) Forget(gone);
    }

    public SceneObject? Find(Guid id) => byId.GetValueOrDefault(id)?.Object;

    Thing Know(Guid id, SceneObject placed) => byObject[placed] = byId[id] = new(id, placed);

    void Forget(Thing thing)
    {
        byObject.Remove(thing.Object);
        byId.Remove(thing.Id);
    }

    /// <summary>In what the editor's level differs from this one.</summary>
    /// <param name="pending">What is in it is told again, for the player may have taken it back.</param>
    public EditorDraft Compare(EditorDocument document, EditorEditPacket? pending = null)
    {
        Look();
        EditorDraft draft = new();
        int known = 0;
        foreach (Thing thing in byId.Values)
        {
            EditorObject? basis = document.Find(thing.Id);
            if (basis != null) known++;
            if (thing.State != basis) draft.Changes.Add(new(thing.Id, basis, thing.State));
        }
        if (known < document.Objects.Count)
            foreach ((Guid id, EditorObjectChange there) in document.Objects)
                if (!byId.ContainsKey(id)) draft.Changes.Add(new(id, there.Part, null));
        EditorEnvironment light = EditorEnvironment.Of(editor.level);
        if (light != document.Environment || pending?.Environment != null) draft.Environment = (document.Environment, light);
        if (pending is { } sent) AddUnchanged(draft, sent, document);
        // New things in the order in which they were made.
        draft.Changes.Sort(static (a, b) => a.Id.CompareTo(b.Id));
        return draft;
    }

    void AddUnchanged(EditorDraft draft, in EditorEditPacket sent, EditorDocument document)
    {
        HashSet<Guid> told = [.. draft.Changes.Select(static change => change.Id)];
        foreach (EditorObjectChange change in sent.Changes)
            if (!told.Contains(change.Id)) draft.Changes.Add(new(change.Id, document.Find(change.Id), byId.GetValueOrDefault(change.Id)?.State));
    }

    /// <summary>There are such things.</summary>
    public static bool CanBuild(EditorObjectChange[] changes) => Array.TrueForAll(changes, static change => change.Part is not { } part
        || (part.Path == LevelParts.Foreign ? CustomPropEditorController.CanReplicate(part.ToPart()) : LevelParts.InEditor(part.Path) != null));

    /// <summary>Each frame; at the end of time when places are to be read from the scene.</summary>
    public void Glide(double now) => gliding.RemoveAll(thing => thing.Object.IsRemoved || !thing.Glide(now));

    /// <summary>Makes one thing as it is to be. What is so already is not touched.</summary>
    /// <param name="glides">Somebody else is moving it.</param>
    public void Show(Guid id, EditorObject? state, bool glides = false)
    {
        Thing? thing = byId.GetValueOrDefault(id);
        if (thing?.State == state) return;
        if (thing != null && thing.State?.Path != state?.Path)
        {
            editor.RemovePart(thing.Object);
            Forget(thing);
            thing = null;
        }
        if (state == null) return;
        LevelPart part = state.ToPart();
        CustomPropEditorController props = editor.Get<CustomPropEditorController>()!;
        (Vector2 place, float turn) = thing == null ? default : (thing.Object.Transform.Position, thing.Object.Transform.Angle);
        glides &= thing != null;
        SceneObject placed;
        if (state.Path == LevelParts.Foreign) placed = props.ApplyReplicatedPart(thing?.Object.Get<LevelPartGame>(), part).Owner;
        else if (thing == null) placed = editor.Place(LevelParts.InEditor(state.Path) ?? throw new InvalidDataException($"There is no level part '{state.Path}'."), part);
        else editor.Show(placed = thing.Object, part);
        thing ??= Know(id, placed);
        thing.Object.Transform.LocalScale = Vector2.Clamp(state.Scale, new(-MostScale), new(MostScale));
        thing.Take(state);
        if (placed == editor.currentlySelected)
        {
            editor.RefreshPart();
            props.RefreshReplicatedInspector();
        }
        if (!glides) return;
        thing.GlideFrom(place, turn, Time.UnscaledNow);
        if (!gliding.Contains(thing)) gliding.Add(thing);
    }

    public void Show(EditorEnvironment light)
    {
        if (EditorEnvironment.Of(editor.level) == light) return;
        (editor.level.lightIntensity, editor.level.lightColor, editor.level.hasBackground) = (light.LightIntensity, light.LightColor, light.HasBackground);
        editor.UpdateBackground();
        editor.UpdateSliders();
    }

    /// <summary>The whole level, with what this player has changed in it.</summary>
    public void ShowAll(EditorDocument document, EditorDraft? draft)
    {
        Look();
        HashSet<Guid> own = [.. draft?.Changes.Select(static change => change.Id) ?? []];
        foreach (Thing thing in byId.Values)
            if (!own.Contains(thing.Id) && document.Find(thing.Id) == null) Show(thing.Id, null);
        foreach ((Guid id, EditorObjectChange there) in document.Objects)
            if (!own.Contains(id)) Show(id, there.Part);
        Show(document.Environment);
        if (draft != null) Show(draft);
        editor.UpdateLighting();
    }

    /// <summary>Takes the changes of the draft back.</summary>
    public void Revert(EditorDraft draft, EditorDocument document)
    {
        foreach (DraftChange change in draft.Changes) Show(change.Id, document.Find(change.Id));
        Show(document.Environment);
    }

    public void Show(EditorDraft draft)
    {
        foreach (DraftChange change in draft.Changes) Show(change.Id, change.Own);
        if (draft.Environment is { } light) Show(light.Own);
    }
}
