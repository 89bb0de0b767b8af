using System.Text;
using Xunit;

namespace Nightlore.Tests.Comments;

public sealed class TranslationTests : IDisposable
{
    private readonly NetworkRig rig = new();

    public void Dispose() => rig.Dispose();

    [Theory]
    [InlineData("""{"data":{"translations":[{"translatedText":"Suppe","detectedSourceLanguage":"en"},{"translatedText":"Tee"}]}}""", "Suppe")]
    [InlineData("""{"data":{"translations":[]}}""", null)]
    [InlineData("""{"error":"soup & rice"}""", null)]
    [InlineData("soup & rice", null)]
    [InlineData(null, null)]
    public void A_text_arrives_whole_and_neither_it_nor_the_key_is_ever_logged(string? body, string? expected)
    {
        var asked = new WebCall("");
        var web = new FakeTranslator(call =>
        {
            asked = call;
            return body is null ? new(call.Url, 500, [], "HTTP/1.1 500 Oops") : new(call.Url, 200, Encoding.UTF8.GetBytes(body), null);
        });
        var service = new TranslationService(web, rig.Logger);
        var settings = rig.Host.Part<TranslationSettings>();
        (settings.Url, settings.Key) = ("https://words.example/v2?", "");
        Assert.Null(rig.Await(service.GetTranslation("en", "de", "soup & rice")));
        Assert.Equal("", asked.Url);

        settings.Key = "open sesame";
        Assert.Equal(expected, rig.Await(service.GetTranslation("en", "de", "soup & rice = #1")));
        Assert.Equal("https://words.example/v2?key=open%20sesame&q=soup%20%26%20rice%20%3D%20%231&detectedSourceLanguage=en&target=de", asked.Url);
        Assert.Equal(expected is null, rig.Log.Count > 0);
        Assert.DoesNotContain(rig.Log, static x => x.Contains("soup") || x.Contains("sesame"));
    }

    private sealed class FakeTranslator(Func<WebCall, WebAnswer> answer) : IWebClient
    {
        public bool CanReach(string url) => true;

        public Task<WebAnswer> SendAsync(WebCall call, CancellationToken cancel = default) => Task.FromResult(answer(call));
    }
}
