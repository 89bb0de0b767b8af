namespace Nightlore;

/// <summary>A screen to which the player comes back from wherever it sent them.</summary>
public interface IComesBack
{
    /// <summary>None when it shows somebody else's things.</summary>
    string? OwnPath { get; }
}
