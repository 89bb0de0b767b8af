namespace Duskmere;

/// <summary>An item that knows how often it is drawn.</summary>
public interface IFrequencyItem
{
    int Frequency();
}
