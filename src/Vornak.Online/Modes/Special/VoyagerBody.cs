using Vornak.Engine.Graphics;

namespace Vornak.Online;

/// <summary>
/// Where players may hurt each other, whoever can fade from sight takes his weapons and his scarf along. The others see it as he does, since
/// he tells them the colours.
/// </summary>
public static class VoyagerBody
{
    const float LeastNoticed = 0.25f;

    static readonly List<SpriteRenderer> pictures = [];

    internal static void Attach() => CreatureHooks.CamoFrame.Attach(HookPlace.Players, end: static (ref call, _, ref _) =>
    {
        if (call.Camo.body == NetworkAvatarManager.LocalBody) Fade(call.Camo.body);
    });

    /// <summary>0 to 1. His name shows no more of him than that.</summary>
    public static float PvpVoyagerVisibility(BodyScript? body) => body == null || !MultiplayerSession.PvpEnabled || body.Get<CarverCamo>() == null ? 1
        : Maths.Clamp01((body.susnessMult - LeastNoticed) / (1 - LeastNoticed));

    static void Fade(BodyScript body)
    {
        float visibility = PvpVoyagerVisibility(body);
        pictures.Clear();
        body.Owner.GetAllInChildren(pictures, includeInactive: true);
        foreach (SpriteRenderer picture in pictures)
            if (picture.Owner.Name is "testGun" or "BackWep1" or "BackWep2" or "ScarfHold") picture.Color = picture.Color.WithAlpha(visibility);
        if (body.GetInChildren<ScarfPhysics>()?.pointRenderer is { } scarf)
            (scarf.StartColor, scarf.EndColor) = (scarf.StartColor.WithAlpha(visibility), scarf.EndColor.WithAlpha(visibility));
    }
}
