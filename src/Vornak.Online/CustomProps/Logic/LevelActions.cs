namespace Vornak.Online;

public sealed class MessageData
{
    public int activationId;
    public string message = "";
}

public sealed class MessageRuntime : CustomPropRuntime<MessageData>
{
    private protected override int[] ListInputs() => [data.activationId];

    private protected override void Activated(int input)
    {
        if (IsDecidedHere && !string.IsNullOrWhiteSpace(data.message)) MultiplayerSession.BroadcastSystemChat(data.message, richText: true);
    }
}

public sealed class RestartLevelData
{
    public int activationId, mode;
}

public sealed class RestartLevelRuntime : CustomPropRuntime<RestartLevelData>
{
    const int KeepScores = 1;

    /// <summary>Seconds of play in which nothing begins anew: a level that asks for it at once could never be left.</summary>
    const double Soonest = 2;

    double begunAt;
    bool isAsked;

    private protected override int[] ListInputs() => [data.activationId];

    private protected override void Begin(Vector2 size) => begunAt = Time.Now;

    private protected override void Activated(int input) => isAsked |= IsDecidedHere;

    /// <summary>While another scene is loading, the wish waits.</summary>
    protected override void Frame()
    {
        if (!isAsked || Time.Now < begunAt + Soonest || !IsDecidedHere || SceneLoader.main is not { isLoading: false } || GameManager.main is not { } game) return;
        isAsked = false;
        if (data.mode == KeepScores) AutoRestartSystem.TryRestart();
        else game.Restart();
    }
}
