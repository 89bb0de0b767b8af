using Nightlore.Engine;

namespace Nightlore;

/// <summary>What a button without a word does, where its icon alone would say something else.</summary>
public sealed class Hint : Component
{
    [Authored] private string entry = "";

    public string Entry => entry;
}
