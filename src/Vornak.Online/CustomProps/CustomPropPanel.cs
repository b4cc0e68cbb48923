using System.Globalization;
using Vornak.Editor;
using Vornak.Engine.Graphics;
using Vornak.Engine.Interface;
using Vornak.Levels;

namespace Vornak.Online;

/// <summary>
/// The editor's panel while a prop is selected: its rows show the values of the prop in their order, each with its name, and
/// rows without one are hidden. For the game's own parts all is as before.
/// </summary>
sealed class CustomPropPanel
{
    sealed record Input(InputField Field, int Number)
    {
        public readonly InputKind Accepts = Field.Accepts;
        public readonly Vector2 Size = Field.Get<Box>()!.Size, Place = Field.Get<Box>()!.AnchoredPosition;
        public readonly CustomPropHint Hint = Field.Owner.Add<CustomPropHint>();
        public readonly Label Placeholder = Field.Placeholder!.Get<Label>()!;
    }

    sealed record Row(params Input[] Inputs)
    {
        public readonly Transform Place = Inputs[0].Field.Transform.Parent!;
        public readonly Label Name = Inputs[0].Field.Transform.Parent!.Find("Name")!.Owner.Get<Label>()!;
        public readonly int Sibling = Inputs[0].Field.Transform.Parent!.SiblingIndex;
        public readonly string NativeName = Inputs[0].Field.Transform.Parent!.Find("Name")!.Owner.Get<Label>()!.Text;
    }

    /// <summary>What an input shows, and what it does with what was typed.</summary>
    sealed record Value(Input Input, Func<string> Read, Action<string> Write);

    readonly Row[] rows;
    readonly List<Value> values = [];
    bool isChanged;

    public CustomPropPanel(LevelEditor editor) => rows =
    [
        new(new Input(editor.idField, 7)), new(new Input(editor.tarIdField, 8)), new(new Input(editor.teamField, 9)),
        new(new Input(editor.forceXField, 5), new Input(editor.forceYField, 6)), new(new Input(editor.sizeXField, 3), new Input(editor.sizeYField, 4)),
    ];

    /// <summary>As the game has made it.</summary>
    public void Restore()
    {
        values.Clear();
        if (!isChanged) return;
        isChanged = false;
        foreach (Row row in rows.OrderBy(static row => row.Sibling))
        {
            row.Place.SiblingIndex = row.Sibling;
            row.Place.Owner.Active = true;
            row.Name.Text = row.NativeName;
            foreach (Input input in row.Inputs) Show(input, input.Accepts, "", input.Size, input.Place);
        }
    }

    static void Show(Input input, InputKind accepts, string hint, Vector2 size, Vector2 place)
    {
        input.Field.Owner.Active = true;
        input.Field.Accepts = accepts;
        input.Placeholder.Text = input.Hint.Text = hint;
        Box box = input.Field.Get<Box>()!;
        (box.Size, box.AnchoredPosition) = (size, place);
    }

    /// <summary>After the game has shown the part, which may be one of its own.</summary>
    public void Show(SceneObject part)
    {
        if (part.Get<CustomPropMarker>() is { } marker) Show(marker);
        else ShowMore(part.Get<LevelPartGame>()!.part, part);
        Refresh();
    }

    void Show(CustomPropMarker marker)
    {
        isChanged = true;
        int first = rows.Min(static row => row.Sibling);
        for (int i = 0; i < rows.Length; i++) rows[i].Place.SiblingIndex = first + i;
        CustomPropDefinition? definition = marker.Instance.Definition;
        // The size of an area is set as that of the game's own.
        foreach (Row row in definition?.AreaColor == null ? rows : rows.SkipLast(1)) Fill(row, marker, definition?.Fields ?? []);
    }

    void Fill(Row row, CustomPropMarker marker, IReadOnlyList<CustomPropField> fields)
    {
        CustomPropField[] here = [.. fields.Skip(values.Count).Take(row.Inputs.Length)];
        row.Place.Owner.Active = here.Length > 0;
        row.Name.Text = string.Join(", ", here.Select(static field => field.Label).Where(static label => label.Length > 0));
        for (int i = 0; i < here.Length; i++)
        {
            CustomPropField field = here[i];
            Offer(row, i, here.Length == 1, field.Hint, () => field.Read(marker.Instance.Data), typed =>
            {
                field.Write(marker.Instance.Data, typed);
                marker.Store();
            });
        }
    }

    /// <summary>One alone takes the room of the whole row.</summary>
    void Offer(Row row, int place, bool isAlone, string hint, Func<string> read, Action<string> write)
    {
        Input input = row.Inputs[place], wide = rows[0].Inputs[0];
        Show(input, InputKind.Text, hint, isAlone ? wide.Size : input.Size, isAlone ? wide.Place : input.Place);
        (input.Field.Interactive, input.Field.ReadOnly) = (true, false);
        if (isAlone && row.Inputs.Length > 1) row.Inputs[1].Field.Owner.Active = false;
        values.Add(new(input, read, write));
    }

    /// <summary>Values of the game's own parts that only this layer knows what to do with.</summary>
    void ShowMore(LevelPart part, SceneObject placed)
    {
        if (placed.Get<PointLight>() is { } light)
            ShowMore(rows[4], "Angle", "1 - 360", () => light.Angle, angle =>
            {
                part.size.X = Math.Clamp(angle, 1, 360);
                LevelLoader.ShapeLamp(placed, part);
            });
        if (part.path == "Building/PlayerSpawn")
        {
            isChanged = true;
            Input team = rows[2].Inputs[0];
            Show(team, team.Accepts, "ID, name or color (empty = any)", team.Size, team.Place);
        }
        if (WeaponRespawn.IsWeapon(part)) ShowMore(rows[3], "Respawn time", "Seconds; -1 = never", () => WeaponRespawn.TimeOf(part), seconds => WeaponRespawn.SetTime(part, seconds));
    }

    void ShowMore(Row row, string name, string hint, Func<float> read, Action<float> write)
    {
        isChanged = true;
        row.Name.Text = name;
        Offer(row, 0, isAlone: true, hint, () => read().ToString("0.##", CultureInfo.InvariantCulture), typed =>
        {
            if (CustomPropField.TryRead(typed, out float number)) write(number);
        });
    }

    /// <summary>The part has changed, and the game has shown its own values again.</summary>
    public void ShowAgain(SceneObject part)
    {
        if (part.Get<CustomPropMarker>() == null)
        {
            values.Clear();
            ShowMore(part.Get<LevelPartGame>()!.part, part);
        }
        Refresh();
    }

    /// <summary>What the player is typing stays.</summary>
    void Refresh()
    {
        foreach (Value value in values)
            if (!value.Input.Field.IsFocused) value.Input.Field.SetQuietly(value.Read());
    }

    /// <summary>A field was edited. A value that is shown rounded is kept as it is until another one is typed.</summary>
    public void Take(int number)
    {
        if (values.Find(value => value.Input.Number == number) is not { } edited) return;
        if (edited.Input.Field.Text != edited.Read()) edited.Write(edited.Input.Field.Text);
        edited.Input.Field.SetQuietly(edited.Read());
    }
}

/// <summary>Tells what belongs into a field while the pointer rests on it.</summary>
sealed class CustomPropHint : PointerTarget
{
    bool isShown;

    public string Text { get; set; } = "";

    protected override void PointerEntered(PointerEvent e)
    {
        if (Text.Length == 0) return;
        isShown = true;
        LevelEditor.main!.ShowHover(Text);
    }

    protected override void PointerLeft(PointerEvent e) => Leave();
    protected override void Disabled() => Leave();

    void Leave()
    {
        if (isShown && LevelEditor.main != null) LevelEditor.main.EndHover();
        isShown = false;
    }
}
