using Nightlore.Engine;

namespace Nightlore;

/// <summary>Explains a button whose icon or text isn't clear enough.</summary>
public sealed class Hint : Component
{
    [Authored] private string entry = "";

    public string Entry => entry;
    public object?[]? Arguments { get; private set; }

    /// <summary>For what changes with what the button shows.</summary>
    public void Tell(string text, params object?[] arguments) => (entry, Arguments) = (text, arguments);
}
