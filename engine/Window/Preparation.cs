using SkiaSharp;

namespace Nightlore.Engine;

/// <summary>Slow things that every game needs soon after its window is open.</summary>
public static class Preparation
{
    /// <summary>Runs them on other threads. Code that needs a result early waits for it.</summary>
    public static void Begin()
    {
        Task.Run(static () => TypeRegistry.Assemblies).Forget();
        Task.Run(static () => SKFontManager.Default.MatchFamily(FontFamilies.Sans)?.Dispose()).Forget();
    }
}
