/*
 * Checks that choosing a locale inside an async method also changes the culture its caller sees.
 * It switches twice, so at least one switch differs from the culture the machine started with.
 */
using System.Globalization;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.Localization;

/// <summary>Runs alone, because the language applies to the whole process and other tests use other languages.</summary>
[CollectionDefinition(nameof(ProcessCultureTests), DisableParallelization = true)]
[Collection(nameof(ProcessCultureTests))]
public sealed class ProcessCultureTests
{
    [Fact]
    public void A_language_chosen_within_a_task_sets_how_numbers_and_dates_are_written_everywhere()
    {
        using var host = new Host();
        var tables = host.Part<StringTables>();
        // .NET keeps a culture set inside an async method from flowing back to the caller, so a
        // plain assignment there would not be visible in the assertion.
        async Task Choose(Locale locale)
        {
            await Wait.NextFrame();
            tables.SelectedLocale = locale;
        }
        foreach (var code in new[] { "ko", "en" })
        {
            var locale = tables.FindLocale(code)!;
            Choose(locale).Forget();
            host.Run(0.1);
            Assert.Equal(locale.Culture, CultureInfo.CurrentCulture);
        }
    }
}
