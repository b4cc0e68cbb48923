using Vornak.Engine.Interface;

namespace Vornak.Editor;

/// <summary>A button of the palette.</summary>
public sealed class SpawnIcon : PointerTarget
{
    /// <summary>Template of the part in the editor.</summary>
    public string spawnString = "";

    /// <summary>Shown while the pointer rests on it.</summary>
    public string descrption = "";

    bool isUnderPointer;

    public void Clicked() => LevelEditor.main!.SelectObj(spawnString);

    protected override void PointerEntered(PointerEvent e)
    {
        isUnderPointer = true;
        LevelEditor.main!.ShowHover(descrption);
    }

    protected override void PointerLeft(PointerEvent e) => Leave();

    /// <summary>A button that is hidden hears of the pointer no more.</summary>
    protected override void Disabled() => Leave();

    void Leave()
    {
        if (isUnderPointer && LevelEditor.main != null) LevelEditor.main.EndHover();
        isUnderPointer = false;
    }
}
