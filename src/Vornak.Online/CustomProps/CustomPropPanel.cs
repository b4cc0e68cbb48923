using Vornak.Editor;
using Vornak.Engine.Interface;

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

    readonly Row[] rows;
    readonly List<(Input Input, CustomPropField Field)> values = [];
    CustomPropMarker? shown;

    public CustomPropPanel(LevelEditor editor) => rows =
    [
        new(new Input(editor.idField, 7)), new(new Input(editor.tarIdField, 8)), new(new Input(editor.teamField, 9)),
        new(new Input(editor.forceXField, 5), new Input(editor.forceYField, 6)), new(new Input(editor.sizeXField, 3), new Input(editor.sizeYField, 4)),
    ];

    /// <summary>As the game has made it.</summary>
    public void Restore()
    {
        if (shown is null) return;
        shown = null;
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
        if (part.Get<CustomPropMarker>() is not { Instance: var prop } marker) return;
        shown = marker;
        values.Clear();
        int first = rows.Min(static row => row.Sibling);
        for (int i = 0; i < rows.Length; i++) rows[i].Place.SiblingIndex = first + i;
        // The size of an area is set as that of the game's own.
        foreach (Row row in prop.Definition?.AreaColor == null ? rows : rows.SkipLast(1)) Fill(row, prop.Definition?.Fields ?? []);
        Refresh();
    }

    void Fill(Row row, IReadOnlyList<CustomPropField> fields)
    {
        CustomPropField[] here = [.. fields.Skip(values.Count).Take(row.Inputs.Length)];
        row.Place.Owner.Active = here.Length > 0;
        row.Name.Text = string.Join(", ", here.Select(static field => field.Label).Where(static label => label.Length > 0));
        for (int i = 0; i < here.Length; i++)
        {
            Input input = row.Inputs[i];
            // One alone takes the room of both.
            bool isAlone = here.Length < row.Inputs.Length;
            Show(input, InputKind.Text, here[i].Hint, isAlone ? rows[0].Inputs[0].Size : input.Size, isAlone ? rows[0].Inputs[0].Place : input.Place);
            (input.Field.Interactive, input.Field.ReadOnly) = (true, false);
            values.Add((input, here[i]));
        }
        foreach (Input spare in row.Inputs.Skip(here.Length)) spare.Field.Owner.Active = false;
    }

    /// <summary>What the player is typing stays.</summary>
    public void Refresh()
    {
        foreach ((Input input, CustomPropField field) in values)
            if (shown != null && !input.Field.IsFocused) input.Field.SetQuietly(field.Read(shown.Instance.Data));
    }

    /// <summary>A field was edited. A value that is shown rounded is kept as it is until another one is typed.</summary>
    public void Take(int number)
    {
        if (shown == null || values.Find(value => value.Input.Number == number) is not { Field: { } field, Input: var input }) return;
        if (input.Field.Text != field.Read(shown.Instance.Data))
        {
            field.Write(shown.Instance.Data, input.Field.Text);
            shown.Store();
        }
        input.Field.SetQuietly(field.Read(shown.Instance.Data));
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
        LevelEditor.main.ShowHover(Text);
    }

    protected override void PointerLeft(PointerEvent e) => Leave();
    protected override void Disabled() => Leave();

    void Leave()
    {
        if (isShown && LevelEditor.main != null) LevelEditor.main.EndHover();
        isShown = false;
    }
}
