namespace Nightlore;

/// <summary>Files in the player's own data folder. Only the last two operations take relative paths.</summary>
public interface IFileService
{
    bool Exists(string path);
    Task<string> ReadAllTextAsync(string path);

    /// <summary>The whole file or nothing: neither a crash nor a full disk leaves half of it.</summary>
    Task WriteAllTextAsync(string path, string text);
    void Delete(string path);
    string AbsolutePath(string relativePath);
    void CreateDirectory(string relativePath);
}
