namespace Duskmere;

/// <summary>When a cat comes to visit.</summary>
public enum CatType
{
    Morning,
    Noon,
    Night,
    Unpredictable,
}
