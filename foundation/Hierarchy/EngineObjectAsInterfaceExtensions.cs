using System.Diagnostics.CodeAnalysis;
using Nightlore.Engine;

namespace Brindle;

public static class EngineObjectAsInterfaceExtensions
{
    /// <summary>True when there is nothing, or only a destroyed object behind an interface.</summary>
    public static bool IsNullEngineObj<T>([NotNullWhen(false)] this T? value) where T : class => value is null || value.Equals(null);
}
