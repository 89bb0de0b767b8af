using Nightlore.Engine;

namespace Nightlore;

/// <summary>What a button does, where its icon or its word alone leaves that open.</summary>
public sealed class Hint : Component
{
    [Authored] private string entry = "";

    public string Entry => entry;
    public object?[]? Arguments { get; private set; }

    /// <summary>For what changes with what the button shows.</summary>
    public void Tell(string text, params object?[] arguments) => (entry, Arguments) = (text, arguments);
}
