namespace Vornak.Online;

// In a lobby all players are as large as the host says.
public sealed partial class NetworkAvatarManager
{
    static BodyScript? initialScaleAppliedBody;

    /// <summary>That of the body before, and the lobby's factor that it has now.</summary>
    static float initialScaleBase, appliedInitialScale;

    /// <summary>Without a body the last one gets its own size back.</summary>
    static void ApplyInitialLobbyScale(BodyScript? body)
    {
        if (body == null)
        {
            AvatarScaleHandler.TrySet(initialScaleAppliedBody, initialScaleBase);
            initialScaleAppliedBody = null;
            return;
        }
        float target = MultiplayerSession.InitialScale;
        if (body == initialScaleAppliedBody && MathF.Abs(appliedInitialScale - target) < 0.001f) return;
        if (body != initialScaleAppliedBody) initialScaleBase = body.characterScale;
        if (AvatarScaleHandler.TrySet(body, target * initialScaleBase)) (initialScaleAppliedBody, appliedInitialScale) = (body, target);
    }
}
