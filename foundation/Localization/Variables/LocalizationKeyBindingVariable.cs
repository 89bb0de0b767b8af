using Nightlore.Engine;
using SmartFormat.Core.Extensions;

namespace Brindle;

/// <summary>Follows a property that holds the key of another text. That text is inserted, can use this text's variables, and follows the language.</summary>
public sealed class LocalizationKeyBindingVariable : BindingLocalizeVariable<string>
{
    [Authored, StringTableDropdown] private string m_OverrideTable = "";
    [Authored, StringTableDropdown] private string[]? m_FallbackTables;
    private LocalizeTextEvent? owner;
    private StringTables? listensTo;
    private Func<string>? make;

    public string OverrideTable { get => m_OverrideTable; set => m_OverrideTable = value; }
    public string[]? FallbackTables { get => m_FallbackTables; set => m_FallbackTables = value; }

    protected override string InitialValueSafe => InitialValue ?? "";

    /// <summary>Formats the text at each call, since its variables may have changed. Where the text contains itself, its last value is inserted.</summary>
    public override object? GetSourceValue(ISelectorInfo selector)
    {
        var text = make;
        make = null;
        try
        {
            return TextFormatter.Own(text?.Invoke() ?? Value ?? "");
        }
        finally
        {
            make = text;
        }
    }

    public override void Bind(LocalizeTextEvent component)
    {
        owner = component;
        base.Bind(component);
    }

    public override void OnDestroy()
    {
        base.OnDestroy();
        if (listensTo is not null)
            listensTo.SelectedLocaleChanged -= LocalizationSettings_SelectedLocaleChanged;
        listensTo = null;
    }

    /// <summary>An empty key keeps the text of the former key.</summary>
    protected override void OnBindValueChanged(string? changedValue)
    {
        if (!string.IsNullOrEmpty(changedValue))
            LookUp(changedValue);
    }

    private void LocalizationSettings_SelectedLocaleChanged(Locale locale)
    {
        if (Binding.IsBound)
            LookUp(Binding.GetValue());
    }

    private void LookUp(string? key)
    {
        if (owner == null)
            return;
        make = null;
        if (!bbLocalizationUtility.TryGetTableAndEntry(key, out var table, out var entry))
        {
            Value = InitialValueSafe;
            return;
        }
        var tables = owner.Host.Part<StringTables>();
        var reference = owner.StringReference;
        // A key that names no table is looked up in the override table or the text's own one, then in the fallback tables.
        var named = table;
        table ??= m_OverrideTable.Length > 0 ? m_OverrideTable : reference.Table;
        var locale = reference.LocaleOverride ?? tables.SelectedLocale;

        var found = new[] { table }.Concat(m_FallbackTables ?? []).FirstOrDefault(x => tables.EntriesOf(x, locale).ContainsKey(entry!));
        if (found is null && tables.Find(named, entry!, locale) is null)
        {
            Value = InitialValueSafe;
            return;
        }
        // A text from a fallback table is formatted without this text's variables.
        make = () => tables.Get(found ?? named, entry!, found is null || found == table ? reference : null, locale, escapes: true);
        Value = make();
        if (listensTo is not null)
            return;
        listensTo = tables;
        tables.SelectedLocaleChanged += LocalizationSettings_SelectedLocaleChanged;
    }
}
