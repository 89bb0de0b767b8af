/*
 * Fills a localized note with its arguments and writes a greeting in each language. Light raises
 * the number of lamps, from which Show also derives the steps, while the greetings are written
 * once on creation. Closed tells the owner that the view is destroyed.
 */
using Nightlore.Engine;

namespace Brindle;

public sealed class LanguagesPageView : Component
{
    private const int FirstLamps = 1;
    private const int StepsPerLamp = 12_345;

    [Authored] private LocalizeTextEvent lamps = null!;
    [Authored] private LocalizeTextEvent steps = null!;
    [Authored] private LocalizeTextEvent date = null!;
    [Authored] private Label[] greetings = [];

    private int count = FirstLamps;

    public event Action? Closed;

    [Wired]
    public void Light() => Show(count + 1);

    protected override void OnCreated()
    {
        // These arguments don't refresh the text; it waits until Show sets the count.
        lamps.SetArg("name", new LocalizedString("Monsters", "CharWesName"), dontRefresh: true);
        lamps.SetArg("place", new LocalizedString("Gallery", "Place"), dontRefresh: true);
        date.StringReference.Set("date", new Variable<DateTime>(new(2026, 10, 31)));
        Show(FirstLamps);

        var texts = Host.Part<StringTables>();
        // Zip ends with the shorter sequence, so surplus labels or locales are left out.
        foreach (var (label, locale) in greetings.Zip(texts.Locales))
        {
            label.Language = locale.Code;
            label.Text = texts.Get("Gallery", "Greeting", locale: locale);
        }
    }

    protected override void OnDestroyed() => Closed?.Invoke();

    private void Show(int lampCount)
    {
        count = lampCount;
        lamps.SetArg("count", count);
        // Two lamps make 24,690 steps.
        steps.SetArg("steps", count * StepsPerLamp);
    }
}
