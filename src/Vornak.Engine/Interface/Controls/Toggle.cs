using Vornak.Engine.Scenes;

namespace Vornak.Engine.Interface;

/// <summary>On or off; each click changes it.</summary>
public sealed class Toggle : Control
{
    bool isOn;

    /// <summary>Shown only while the toggle is on, such as a check mark.</summary>
    public SceneObject? OnLook { get; set; }

    /// <summary>Shown only while it is off.</summary>
    public SceneObject? OffLook { get; set; }

    public Signal<bool> Changed { get; set; } = new();

    /// <summary>Setting it by code raises the same event as a click.</summary>
    public bool IsOn
    {
        get => isOn;
        set
        {
            if (value == isOn) return;
            SetQuietly(value);
            if (wasCreated) Changed.Raise(value, this);
        }
    }

    public void SetQuietly(bool value)
    {
        isOn = value;
        ShowState();
    }

    protected internal override void Created() => ShowState();

    protected internal override void PointerClicked(PointerEvent e)
    {
        if (Interactive) IsOn = !IsOn;
    }

    void ShowState()
    {
        if (OnLook != null) OnLook.Active = isOn;
        if (OffLook != null) OffLook.Active = !isOn;
    }
}
