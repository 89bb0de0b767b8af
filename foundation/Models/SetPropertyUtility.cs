namespace Brindle;

public static class SetPropertyUtility
{
    /// <summary>Stores a value that differs; tells whether it did.</summary>
    public static bool SetStruct<T>(ref T currentValue, T newValue) where T : struct
    {
        if (EqualityComparer<T>.Default.Equals(currentValue, newValue))
            return false;
        currentValue = newValue;
        return true;
    }
}
