using System.Text;
using Nightlore.Engine;

namespace Nightlore;

public sealed class FileService : IFileService
{
    private readonly DataFolder folder = Host.Current.Part<DataFolder>();

    public bool Exists(string path) => File.Exists(path);

    public Task<string> ReadAllTextAsync(string path) => Wait.ForWork(() => File.ReadAllText(path));

    public Task WriteAllTextAsync(string path, string text) => Wait.ForWork(() => DataFolder.WriteSafely(path, Encoding.UTF8.GetBytes(text)));

    public void Delete(string path) => File.Delete(path);

    public string AbsolutePath(string relativePath) => folder.PathOf(relativePath);

    public void CreateDirectory(string relativePath)
    {
        if (relativePath.Length > 0)
            Directory.CreateDirectory(folder.PathOf(relativePath));
    }
}
