namespace Vornak.Online;

/// <summary>How large a character may be.</summary>
public static class AvatarScaleHandler
{
    public static float Clamp(float value) => Math.Clamp(value, SettingRange.InitialScale.Least, SettingRange.InitialScale.Most);

    /// <summary>Changes smaller than a thousandth are none.</summary>
    public static bool TrySet(BodyScript? body, float value)
    {
        if (body == null || !float.IsFinite(value) || body.characterScale <= 0) return false;
        float ratio = Clamp(value) / body.characterScale;
        if (MathF.Abs(ratio - 1) < 0.001f) return true;
        Rescale(body, ratio);
        return true;
    }

    /// <summary>With the tails that hang beside the body.</summary>
    internal static void Rescale(BodyScript body, float ratio)
    {
        body.UpdateScale(ratio, false);
        foreach (Transform tail in body.tails)
            if (tail != null && !tail.IsInside(body.Transform)) tail.LocalScale *= ratio;
    }
}
