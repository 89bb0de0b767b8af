using System.Text;
using System.Text.Json.Nodes;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Settings of the translation service. Without a key, translation is off.</summary>
public sealed class TranslationSettings
{
    /// <summary>Address up to and including the question mark before the query.</summary>
    public string Url { get; set; } = Environment.GetEnvironmentVariable("NIGHTLORE_TRANSLATION_URL") ?? "";

    public string Key { get; set; } = Environment.GetEnvironmentVariable("NIGHTLORE_TRANSLATION_KEY") ?? "";

    public bool IsSet => Url.Length > 0 && Key.Length > 0;
}

/// <summary>Translates players' texts through a web service. Neither its address, which holds the key, nor the texts are ever logged.</summary>
[GameService]
public sealed class TranslationService(IWebClient web, ILogger logger) : IGameEntryStartAsync
{
    public Task OnGameStartAsync() => Task.CompletedTask;

    /// <param name="from">The language that the text seems to have, as the web service calls it.</param>
    /// <returns>Null when it failed or was cancelled.</returns>
    public async Task<string?> GetTranslation(string from, string to, string text, CancellationToken cancel = default)
    {
        var settings = Host.Current.Part<TranslationSettings>();
        if (!settings.IsSet)
            return null;
        (string Name, string Value)[] query = [("key", settings.Key), ("q", text), ("detectedSourceLanguage", from), ("target", to)];
        try
        {
            var answer = await web.SendAsync(
                new(settings.Url + string.Join('&', query.Select(static x => $"{x.Name}={Uri.EscapeDataString(x.Value)}")))
                {
                    Method = "POST", Body = "Post"u8.ToArray(), ContentType = "application/json; charset=utf-8",
                    Timeout = NetworkServiceSettings.defaultSettings.timeout,
                },
                cancel);
            if (!answer.IsSuccess)
                throw new IOException($"The translation service did not help: {answer.Error}");
            return JsonNode.Parse(Encoding.UTF8.GetString(answer.Body))?["data"]?["translations"]?.AsArray() is [{ } first, ..]
                ? first["translatedText"]?.GetValue<string>()
                : throw new IOException("The translation service sent no translation.");
        }
        catch (OperationCanceledException) when (cancel.IsCancellationRequested)
        {
            return null;
        }
        catch (Exception e)
        {
            logger.LogException(e);
            return null;
        }
    }
}
