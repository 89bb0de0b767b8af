using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.Content;

public sealed class TemplatesTests
{
    /// <summary>A template may be wrong in a way that only the screen that opens it would tell.</summary>
    [Fact]
    public void Every_template_and_animation_can_be_loaded()
    {
        using var host = new Host();
        var mistakes = new List<string>();
        host.LogSink = x => mistakes.Add(x.Exception?.Message ?? x.Message);
        ContentFolder.Use(host, ContentFolder.Find());
        TryAll(host.Part<TemplateLibrary>().Names, x => ObjectCopier.Copy(host.Part<TemplateLibrary>().Get(x)));
        TryAll(host.Part<AnimationLibrary>().Names, x => host.Part<AnimationLibrary>().Get(x));
        Assert.Empty(mistakes);

        void TryAll(IEnumerable<string> names, Action<string> load)
        {
            foreach (var name in names)
            {
                if (Record.Exception(() => load(name)) is { } e)
                    mistakes.Add(e.Message);
            }
        }
    }
}
