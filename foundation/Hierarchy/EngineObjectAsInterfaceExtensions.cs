using System.Diagnostics.CodeAnalysis;

namespace Brindle;

public static class EngineObjectAsInterfaceExtensions
{
    /// <summary>True for null, and for a destroyed engine object behind an interface.</summary>
    public static bool IsNullEngineObj<T>([NotNullWhen(false)] this T? value) where T : class => value is null || value.Equals(null);
}
