namespace Vornak.Online;

/// <summary>What a prop does in a level that is played. It hears the numbers by which things in a level switch each other.</summary>
public abstract class CustomPropRuntime : Component
{
    /// <summary>The numbers it listens for; negative ones are none. They stay as they are.</summary>
    internal int[] Inputs { get; private protected set; } = [];

    /// <summary>Heard by name from whatever activates things. The same number may mean several inputs.</summary>
    public void Activate(int id)
    {
        for (int i = 0; i < Inputs.Length; i++)
            if (Inputs[i] == id && id >= 0) Activated(i);
    }

    private protected virtual void Activated(int input) { }

    /// <summary>In a lobby all props of a level work at the host's alone.</summary>
    private protected static bool IsDecidedHere => LogicTickService.CanSimulate;
}

public abstract class CustomPropRuntime<TData> : CustomPropRuntime
{
    private protected TData data = default!;

    /// <summary>When the level stands and before anything in it starts.</summary>
    /// <param name="size">Of an area.</param>
    public void Configure(TData data, Vector2 size)
    {
        this.data = data;
        Inputs = ListInputs();
        Begin(size);
    }

    private protected virtual int[] ListInputs() => [];
    private protected virtual void Begin(Vector2 size) { }
}
