namespace Brindle;

/// <summary>Called once per start, before anything is shown. Used for look-up tables and message recipients; it must not fail.</summary>
public interface IGameEntryBeforeInitialization
{
    void OnBeforeInitialize();
}

/// <summary>Started as soon as every type that its class waits for has finished.</summary>
public interface IGameEntryPointInitializerAsync
{
    /// <summary>A result of null counts as finished at once.</summary>
    Task? InitializeOnEntryAsync(CancellationToken cancel);

    string Description => GetType().Name;
}

/// <summary>Called one after another, once all is initialized and the player has a session.</summary>
public interface IGameEntryStartAsync
{
    Task OnGameStartAsync();
}

/// <summary>Holds an initializer back until another one, named by its class or interface, has finished.</summary>
[AttributeUsage(AttributeTargets.Class, AllowMultiple = true, Inherited = true)]
public sealed class GameEntryPointInitializeAfterAttribute(Type afterType) : Attribute
{
    public Type AfterType { get; } = afterType;
}

public static class GameEntryPointUtility
{
    /// <summary>Reports a part of a whole, such as a scene that loads within a longer start.</summary>
    public static void UpdateProgressForOperation(float weight, IProgress<float> progress, float operationProgress) =>
        progress.Report(operationProgress * weight);
}
