namespace Nightlore.Engine;

/// <summary>Scrolls a part of its content into view when the keyboard comes to it.</summary>
public interface IReveals
{
    /// <summary>The part that is seen.</summary>
    RectTransform View { get; }

    /// <summary>Whether an item lies out of sight, where this can bring it back from.</summary>
    bool CanBring(RectTransform item);

    /// <summary>Moves just as far as the item needs to be seen whole.</summary>
    void Reveal(RectTransform item);
}
