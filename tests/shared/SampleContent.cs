namespace Nightlore.Tests;

/// <summary>The sample world's catalogues, from the repository.</summary>
internal static class SampleContent
{
    public static string Find()
    {
        var folder = new DirectoryInfo(AppContext.BaseDirectory);
        while (!Directory.Exists(Path.Combine(folder.FullName, "content")))
        {
            folder = folder.Parent ?? throw new DirectoryNotFoundException("No content folder above the tests");
        }

        return Path.Combine(folder.FullName, "content", "data", "Prd6");
    }
}
