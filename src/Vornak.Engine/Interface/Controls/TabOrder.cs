using Vornak.Engine.Input;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Interface;

/// <summary>Tab leads from one text field below this object to the next, and back with Shift.</summary>
public sealed class TabOrder : Component
{
    /// <summary>The field has taken what was typed before the key.</summary>
    protected internal override void AfterFrame()
    {
        if (InputField.Focused is not { } typed || !Keyboard.WentDown(Key.Tab)) return;
        InputField[] fields = [.. GetAllInChildren<InputField>().Where(static field => field.Interactive)];
        int place = Array.IndexOf(fields, typed), step = Keyboard.Held(Key.LeftShift) ? -1 : 1;
        if (place >= 0) fields[(place + step + fields.Length) % fields.Length].Focus();
    }
}
