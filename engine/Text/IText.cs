namespace Nightlore.Engine;

/// <summary>Something whose text can be read and set: a label or an input.</summary>
public interface IText
{
    string Text { get; set; }
}
