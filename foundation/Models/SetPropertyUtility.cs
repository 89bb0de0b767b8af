namespace Brindle;

public static class SetPropertyUtility
{
    /// <summary>Stores a value that differs from the old one. Returns true when it does.</summary>
    public static bool SetStruct<T>(ref T currentValue, T newValue) where T : struct
    {
        if (EqualityComparer<T>.Default.Equals(currentValue, newValue))
            return false;
        currentValue = newValue;
        return true;
    }
}
