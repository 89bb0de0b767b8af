namespace Nightlore;

/// <summary>A screen to which the player comes back from wherever it sent them.</summary>
public interface IComesBack
{
    /// <summary>Null when it shows another player's data.</summary>
    string? OwnPath { get; }
}
