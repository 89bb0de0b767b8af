namespace Nightlore.Engine;

/// <summary>Shows a part of what it holds, and moves it for whoever walks there by keys.</summary>
public interface IReveals
{
    /// <summary>The part that is seen.</summary>
    RectTransform View { get; }

    /// <summary>Whether an item lies out of sight, where this can bring it back from.</summary>
    bool CanBring(RectTransform item);

    /// <summary>Moves just as far as the item needs to be seen whole.</summary>
    void Reveal(RectTransform item);
}
