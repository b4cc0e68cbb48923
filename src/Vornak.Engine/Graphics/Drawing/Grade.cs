using System.Numerics;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Graphics.Drawing;

/// <summary>What is done to the colours and lines of the picture: the camera's effects and all volumes around it together.</summary>
struct Grade
{
    /// <summary>Contrast and saturation that the picture has less without tone mapping: it is drawn for eyes that like it rich.</summary>
    const float Flatness = 25, Paleness = 12;

    public float Exposure, Contrast, HueShift, Saturation, Vignette, Distortion, Fringes;

    public static Grade Of(PostEffects effects)
    {
        Grade grade = new()
        {
            Exposure = effects.Exposure - PostEffects.RestingExposure,
            Contrast = effects.Contrast - (effects.ToneMapping ? 0 : Flatness),
            HueShift = effects.HueShift,
            Saturation = effects.Saturation - (effects.ToneMapping ? 0 : Paleness),
            Vignette = effects.Vignette,
        };
        Vector2 place = effects.Transform.Position;
        foreach (Component component in Find.ListOf(typeof(PostVolume)).Items)
        {
            if (!component.isRunning) continue;
            PostVolume volume = (PostVolume)component;
            float share = volume.ShareAt(place);
            if (share == 0) continue;
            grade.Exposure += volume.Exposure * share;
            grade.Contrast += volume.Contrast * share;
            grade.HueShift += volume.HueShift * share;
            grade.Saturation += volume.Saturation * share;
            grade.Vignette += volume.Vignette * share;
            grade.Distortion += volume.Distortion * share;
            grade.Fringes += volume.Fringes * share;
        }
        return grade;
    }
}
