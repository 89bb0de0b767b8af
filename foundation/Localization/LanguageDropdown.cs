/*
 * Fills a dropdown with the locales that have a culture and keeps it in step with the selected
 * language. A choice only requests the switch; the labels follow when OnLocaleChanged calls
 * Relabel. The options and the locales array share their order, so an index in one is valid in the
 * other.
 */
using Nightlore.Engine;

namespace Brindle;

/// <summary>Lists the game's languages and switches to the chosen one.</summary>
[Requires(typeof(Dropdown))]
public sealed class LanguageDropdown : Component
{
    [Authored] private string m_TableReference = "UI";
    [Authored] private string m_OptionStringEntryFormat = "LanguageOption_{0}";
    private IEngineLocalization localization = null!;
    private Dropdown dropdown = null!;
    private Locale[] locales = [];

    /// <summary>
    /// Must run before OnCreated, which uses the service at once.
    /// </summary>
    [Inject]
    public void Constructor(IEngineLocalization texts) => localization = texts;

    protected override void OnCreated()
    {
        dropdown = GetComponent<Dropdown>()!;
        locales = [.. localization.GetLocales().Where(static x => x.Culture is not null)];
        Relabel();
        dropdown.OnValueChanged.AddListener(Choose);
        localization.OnLocaleChanged += Relabel;
    }

    /// <summary>
    /// Without this, the service would keep the destroyed component alive and call it.
    /// </summary>
    protected override void OnDestroyed() => localization.OnLocaleChanged -= Relabel;

    /// <summary>Shows each language's name in the selected language, or the locale's own name when there is no such text.</summary>
    private void Relabel()
    {
        dropdown.SetOptions(locales.Select(LabelOf));
        // Set without notification, as Choose would otherwise request a switch again.
        dropdown.SetValueWithoutNotify(Array.IndexOf(locales, localization.GetSelectedLocale()));
    }

    /// <summary>
    /// With the default fields, code "ja" looks up "LanguageOption_ja" in table "UI".
    /// </summary>
    private string LabelOf(Locale locale) =>
        m_TableReference.Length > 0 && m_OptionStringEntryFormat.Length > 0
            ? localization.EngineLocalization.Find(m_TableReference, string.Format(m_OptionStringEntryFormat, locale.Code)) ?? locale.Name
            : locale.Name;

    private void Choose(int index)
    {
        if (index >= 0 && index < locales.Length)
            localization.SetSelectedLocale(locales[index]);
    }
}
