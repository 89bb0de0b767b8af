using System.Text.RegularExpressions;

namespace Nightlore.App;

/// <summary>Finds the name of a missing system library in the loader's error.</summary>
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

    /// <summary>Returns the name of the library's package: libfontconfig1 for libfontconfig.so.1.</summary>
    public static string PackageOf(string library) => library.Replace(".so.", "", StringComparison.Ordinal);

    [GeneratedRegex(@"(?<name>lib[\w+-]+\.so\.\d+): cannot open shared object file")]
    private static partial Regex Named();
}
