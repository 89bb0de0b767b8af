using SkiaSharp;

namespace Nightlore.Engine;

/// <summary>Slow things that every game needs soon after its window is open.</summary>
public static class Preparation
{
    /// <summary>Does them on other threads. Whoever needs one before it is done waits for it.</summary>
    public static void Begin()
    {
        Task.Run(static () => TypeRegistry.Assemblies).Forget();
        Task.Run(static () => SKFontManager.Default.MatchFamily(FontFamilies.Sans)?.Dispose()).Forget();
    }
}
