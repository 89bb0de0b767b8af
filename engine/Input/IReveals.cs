namespace Nightlore.Engine;

/// <summary>Scrolls a part of its content into view when the keyboard comes to it.</summary>
public interface IReveals
{
    /// <summary>The visible part.</summary>
    RectTransform View { get; }

    /// <summary>Whether an item is out of sight, but can be scrolled into view.</summary>
    bool CanBring(RectTransform item);

    /// <summary>Moves just as far as the item needs to be seen whole.</summary>
    void Reveal(RectTransform item);
}
