namespace Vornak.Online;

/// <summary>How large a character may be.</summary>
public static class AvatarScaleHandler
{
    public static float Clamp(float value) => Math.Clamp(value, 0.25f, 3);
}
