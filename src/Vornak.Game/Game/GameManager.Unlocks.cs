using Vornak.Engine.Interface;

namespace Vornak.Game;

/// <summary>Whomever the player has once been in a mission can be chosen from the start.</summary>
public sealed partial class GameManager
{
    /// <summary>What the notice loses in a second.</summary>
    const float NoticeFade = 0.2f;

    public Label charUnlockText = null!;
    public float charUnlockOpacity;

    void Unlock(BodyScript body)
    {
        string character = $"charUnlocked{body.swapUnlockIndex}";
        if (Settings.GetInt(character) == 0) CharacterUnlocked();
        Settings.SetInt(character, 1);
    }

    public void CharacterUnlocked()
    {
        charUnlockOpacity = 1;
        Settings.SetInt("newChar", 1);
    }

    void FadeNotice()
    {
        charUnlockText.Box.Alpha = charUnlockOpacity;
        charUnlockOpacity = Maths.Clamp01(charUnlockOpacity - NoticeFade * Time.Delta);
    }
}
