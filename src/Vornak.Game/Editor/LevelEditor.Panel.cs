using System.Globalization;
using Vornak.Engine.Interface;

namespace Vornak.Editor;

/// <summary>The values of the selected part. Which of them it has, and what they are called, stands on its template.</summary>
public sealed partial class LevelEditor
{
    const string NoValue = "--";

    /// <summary>The panel.</summary>
    public SceneObject objMenu = null!;
    public Label curSelectText = null!, forceName = null!, idName = null!, tarIdName = null!, teamName = null!;

    public InputField posXField = null!, posYField = null!, sizeXField = null!, sizeYField = null!, rotField = null!;
    public InputField forceXField = null!, forceYField = null!, idField = null!, tarIdField = null!, teamField = null!;

    void ShowPart()
    {
        LevelPartGame shown = currentlySelected!.Get<LevelPartGame>()!;
        LevelPart part = shown.part;
        curSelectText.Text = shown.fullName;
        Show(sizeXField, shown.showSize);
        Show(sizeYField, shown.showSize && !shown.fixedYSize);
        Show(forceXField, shown.showForce, Text(part.force.X));
        Show(forceYField, shown.showForce, Text(part.force.Y));
        Show(idField, shown.showId, Text(part.id));
        Show(tarIdField, shown.showActiveId, Text(part.activId));
        Show(teamField, shown.showTeam, part.team);
        idName.Text = shown.showId && shown.idNameOverride.Length > 0 ? shown.idNameOverride : "ID";
        forceName.Text = shown.showForce && shown.forceNameOverride.Length > 0 ? shown.forceNameOverride : "Force";
        tarIdName.Text = shown.showActiveId && shown.targetIdNameOverride.Length > 0 ? shown.targetIdNameOverride : "Target ID";
        teamName.Text = shown.showTeam && shown.teamNameOverride.Length > 0 ? shown.teamNameOverride : "Team";
        ShowPlace();
    }

    /// <summary>The selected part was changed by somebody else. Foreign fields are shown by their own layer.</summary>
    public void RefreshPart()
    {
        if (currentlySelected?.Get<LevelPartGame>() is not { } shown) return;
        if (shown.part.path == LevelParts.Foreign) ShowPlace();
        else ShowPart();
    }

    /// <summary>All that a drag may change. The other fields may show values of another layer.</summary>
    void ShowPlace()
    {
        Transform place = currentlySelected!.Transform;
        LevelPartGame shown = currentlySelected.Get<LevelPartGame>()!;
        Write(posXField, Text(place.Position.X));
        Write(posYField, Text(place.Position.Y));
        Write(rotField, Text(place.Angle));
        if (shown.forceIsPlace)
        {
            Write(forceXField, Text(shown.part.force.X));
            Write(forceYField, Text(shown.part.force.Y));
        }
        if (!shown.showSize || currentlySelected.Get<SpriteRenderer>() is not { Tiled: true, Size: var size }) return;
        Write(sizeXField, Text(size.X));
        if (!shown.fixedYSize) Write(sizeYField, Text(size.Y));
    }

    static void Show(InputField field, bool canBeSet, string text = "")
    {
        field.Interactive = canBeSet;
        field.ReadOnly = !canBeSet;
        Write(field, canBeSet ? text : NoValue);
    }

    /// <summary>What is being typed stays, whatever changes meanwhile.</summary>
    static void Write(InputField field, string text)
    {
        if (!field.IsFocused) field.SetQuietly(text);
    }

    /// <summary>Rounded to what the field has room for.</summary>
    static string Text(float number) => number.ToString("0.###;-0.###;0", CultureInfo.InvariantCulture);

    /// <summary>A field of the panel was edited. What makes no sense there changes nothing.</summary>
    public void UpdatePart(int field) => Change(nameof(UpdatePart), static (ref c) => c.Editor.TakeField(c.Field), field);

    void TakeField(int field)
    {
        if (currentlySelected == null) return;
        Transform place = currentlySelected.Transform;
        SpriteRenderer picture = currentlySelected.Get<SpriteRenderer>()!;
        LevelPartGame shown = currentlySelected.Get<LevelPartGame>()!;
        LevelPart part = shown.part;
        // Its own layer reads what was typed.
        if (part.path == LevelParts.Foreign && field > (shown.showSize ? 4 : 2)) return;
        switch (field)
        {
            case 0: Place(currentlySelected, place.Position with { X = Number(posXField, place.Position.X) }); break;
            case 1: Place(currentlySelected, place.Position with { Y = Number(posYField, place.Position.Y) }); break;
            case 2: place.Angle = Number(rotField, place.Angle); break;
            case 3: if (Number(sizeXField, picture.Size.X) is > 0 and var width) picture.Size = picture.Size with { X = width }; break;
            case 4: if (Number(sizeYField, picture.Size.Y) is > 0 and var height && !shown.fixedYSize) picture.Size = picture.Size with { Y = height }; break;
            case 5: Take(forceXField, ref part.force.X); break;
            case 6: Take(forceYField, ref part.force.Y); break;
            case 7: Take(idField, ref part.id); break;
            case 8: Take(tarIdField, ref part.activId); break;
            case 9: part.team = teamField.Text; break;
        }
        ShowLook(currentlySelected);
        ShowPlace();
    }

    /// <summary>What was typed, or the value as it was: it is shown rounded, and stays exact until another one is typed.</summary>
    static float Number(InputField field, float value) =>
        field.Text != Text(value) && float.TryParse(field.Text, NumberStyles.Float, CultureInfo.InvariantCulture, out float number) && float.IsFinite(number)
            ? number : value;

    static void Take(InputField field, ref float value)
    {
        value = Number(field, value);
        field.SetQuietly(Text(value));
    }

    static void Take(InputField field, ref int value)
    {
        if (int.TryParse(field.Text, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out int number)) value = number;
        field.SetQuietly(Text(value));
    }
}
