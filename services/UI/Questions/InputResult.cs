namespace Nightlore;

/// <summary>What the player entered, or that the popup was left without an answer.</summary>
public readonly record struct InputResult<T>(bool IsSuccess, T? Value, string? Error)
{
    public const string Canceled = "Canceled";

    public static InputResult<T> Success(T value) => new(true, value, null);

    public static InputResult<T> Failure(string error = Canceled) => new(false, default, error);
}
