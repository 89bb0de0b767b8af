using System.Text.RegularExpressions;

namespace Nightlore.App;

/// <summary>A library of the system without which nothing can be drawn. The loader names it among many places where it has looked.</summary>
internal static partial class MissingLibrary
{
    public static string? Find(Exception? failure)
    {
        for (; failure is not null; failure = failure.InnerException)
        {
            if (failure is DllNotFoundException && Named().Match(failure.Message) is { Success: true } found)
                return found.Groups["name"].Value;
        }
        return null;
    }

    /// <summary>Such as libfontconfig1, which has libfontconfig.so.1.</summary>
    public static string PackageOf(string library) => library.Replace(".so.", "", StringComparison.Ordinal);

    [GeneratedRegex(@"(?<name>lib[\w+-]+\.so\.\d+): cannot open shared object file")]
    private static partial Regex Named();
}
