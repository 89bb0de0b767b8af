using Nightlore.Engine;
using SmartFormat.Core.Extensions;

namespace Brindle;

/// <summary>A variable of a localized text that follows one property of a view model.</summary>
public abstract class BindingLocalizeVariable<T> : IBindingLocalizeVariable, IVariableValueChanged
{
    [Authored] private PropertyBindingReference<T> m_Binding = new();
    [Authored] private T m_InitialValue = default!;
    private T? value;
    private bool m_IsActive;

    public event Action<IVariable>? ValueChanged;

    public PropertyBindingReference<T> Binding { get => m_Binding; set => m_Binding = value; }
    public T InitialValue => m_InitialValue;
    public IBindingReference BindingObserver => m_Binding;

    /// <summary>Shown until the property has a value.</summary>
    protected virtual T? InitialValueSafe => m_InitialValue;

    public T? Value
    {
        get => value;
        set
        {
            if (EqualityComparer<T?>.Default.Equals(this.value, value))
                return;
            this.value = value;
            ValueChanged?.Invoke(this);
        }
    }

    public virtual object? GetSourceValue(ISelectorInfo selector) => value;

    public void AwakeIfNeeded(LocalizeTextEvent component)
    {
        if (m_IsActive)
            return;
        m_IsActive = true;
        Value = InitialValueSafe;
    }

    public virtual void Bind(LocalizeTextEvent component) => m_Binding.Bind(component, OnBindValueChanged);

    public void UnBind() => m_Binding.Unbind(OnBindValueChanged);

    public virtual void OnDestroy()
    {
        m_IsActive = false;
        UnBind();
    }

    public override string ToString() => value?.ToString() ?? "";

    protected virtual void OnBindValueChanged(T? changedValue) => Value = changedValue;
}

public sealed class BoolBindingVariable : BindingLocalizeVariable<bool>;

public sealed class SByteBindingVariable : BindingLocalizeVariable<sbyte>;

public sealed class ByteBindingVariable : BindingLocalizeVariable<byte>;

public sealed class ShortBindingVariable : BindingLocalizeVariable<short>;

public sealed class UShortBindingVariable : BindingLocalizeVariable<ushort>;

public sealed class IntBindingVariable : BindingLocalizeVariable<int>;

public sealed class UIntBindingVariable : BindingLocalizeVariable<uint>;

public sealed class LongBindingVariable : BindingLocalizeVariable<long>;

public sealed class ULongBindingVariable : BindingLocalizeVariable<ulong>;

public sealed class FloatBindingVariable : BindingLocalizeVariable<float>;

public sealed class DoubleBindingVariable : BindingLocalizeVariable<double>;

public sealed class ObjectBindingVariable : BindingLocalizeVariable<EngineObject>;

public sealed class TimeSpanBindingVariable : BindingLocalizeVariable<TimeSpan>;

/// <summary>Shows the initial text when the text from the view model is empty.</summary>
public sealed class StringBindingVariable : BindingLocalizeVariable<string>
{
    protected override string InitialValueSafe => InitialValue ?? "";

    protected override void OnBindValueChanged(string? changedValue) => Value = string.IsNullOrEmpty(changedValue) ? InitialValueSafe : changedValue;
}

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

/// <summary>Marks a text that names a string table, for editors.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class StringTableDropdownAttribute : Attribute;

public sealed class VariableNameValuePair
{
    [Authored] public string name = "";
    [Authored] public LocalizationKeyBindingVariable variable = new();

    public override string ToString() => $"{name} - {variable?.GetType().Name}";
}
