namespace Nightlore.Engine;

/// <summary>How an actor moves when the story gives no command.</summary>
/// <param name="BreathSeconds">The seconds for a breath in and out.</param>
/// <param name="BlinkSeconds">The seconds between two blinks, on average.</param>
/// <param name="Sway">How far the body moves without commands; 1 is average.</param>
/// <param name="Tempo">How fast the actor turns to look at something.</param>
/// <param name="Feeling">How strongly an expression shows.</param>
public sealed record ActorManner(float BreathSeconds, float BlinkSeconds, float Sway, float Tempo, float Feeling)
{
    private static readonly ActorManner calm = new(4.2f, 4.2f, 1, 1, 1);

    private static readonly Dictionary<string, ActorManner> all = new()
    {
        ["warm"] = new(4.4f, 4, 1.1f, 0.9f, 1.05f),
        ["bright"] = new(3.4f, 3, 1.5f, 1.5f, 1.2f),
        ["merry"] = new(3.6f, 3.4f, 1.7f, 1.3f, 1.25f),
        ["dreamy"] = new(5.4f, 5.6f, 1.3f, 0.5f, 0.85f),
        ["shy"] = new(3.3f, 2.4f, 0.6f, 1.1f, 0.8f),
        ["sly"] = new(4.2f, 4.8f, 1.1f, 1.2f, 1.1f),
        ["proud"] = new(4.8f, 5.4f, 0.6f, 0.8f, 0.9f),
        ["stern"] = new(4.8f, 5.8f, 0.4f, 0.9f, 0.8f),
        ["weary"] = new(5.8f, 3.2f, 0.9f, 0.5f, 0.75f),
    };

    /// <summary>Returns the manner with this name, or a calm one if there is none.</summary>
    public static ActorManner Of(string? name) => name is not null && all.TryGetValue(name, out var manner) ? manner : calm;
}
