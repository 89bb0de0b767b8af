using CommunityToolkit.Mvvm.Messaging;
using CommunityToolkit.Mvvm.Messaging.Messages;
using Nightlore.Engine;

namespace Brindle;

/// <summary>Sent before a label gets a new localized text.</summary>
public sealed class TextLabelChangedFallbackFontsMessage(Label label) : ValueChangedMessage<Label>(label);

/// <summary>Sent after a label got a new localized text.</summary>
public sealed class TextLabelChangedStringMessage(Label label) : ValueChangedMessage<Label>(label);

/// <summary>A variable of a text that follows a property of a view model.</summary>
public interface IBindingLocalizeVariable
{
    IBindingReference BindingObserver { get; }
    void Bind(LocalizeTextEvent component);
    void AwakeIfNeeded(LocalizeTextEvent component);
    void UnBind();
    void OnDestroy();
}

/// <summary>Shows a localized text with named arguments in a label, and updates it when the text or an argument changes.</summary>
public sealed class LocalizeTextEvent : Component, IOnInjectStartable
{
    [Authored] private Label? m_Text;

    /// <summary>The text to show, written in templates as `entry="UI/Close"`.</summary>
    [Authored] private LocalizedString entry = new();
    [Authored] private bool m_DontUseLocalizedFonts;
    private IMessenger? messenger;

    public bool IsInjected { get; private set; } = true;
    public Label? TextLabel { get => m_Text; set => m_Text = value; }
    public bool DontUseLocalizedFonts { get => m_DontUseLocalizedFonts; set => m_DontUseLocalizedFonts = value; }
    public IMessenger? Messenger => messenger;

    public LocalizedString StringReference
    {
        get => entry;
        set
        {
            ClearChangeHandler();
            entry = value;
            if (IsRunning)
                RegisterChangeHandler();
        }
    }

    [Inject]
    public void Constructor(IMessenger hub) => messenger = hub;

    public void OnInjectStart() => IsInjected = true;

    public void RefreshString() => entry.RefreshString();

    public void SetTable(string tableReference) => entry.Table = tableReference;

    public void SetEntry(string entryName) => entry.Entry = entryName;

    /// <summary>Sets table and entry from "Table/Entry". A part that is missing stays as it is.</summary>
    [Wired]
    public void SetTableAndEntryFromPath(string path) => Refer(path);

    public (string? Table, string? Entry) GetTableAndEntryFromPath(string? path)
    {
        if (path is null)
            return (null, null);
        var cut = path.IndexOf('/');
        return cut < 0 ? ("", path) : (path[..cut], path[(cut + 1)..]);
    }

    public void ClearArgs() => entry.Clear();

    /// <summary>Sets an argument to a number, text, bool, engine object or other localized text. Any other value only removes the argument.</summary>
    public void SetArg(string key, object? value, bool dontRefresh = false)
    {
        entry.Remove(key);
        IVariable? variable = value switch
        {
            long number => new LongVariable(number),
            int number => new IntVariable(number),
            float number => new FloatVariable(number),
            double number => new DoubleVariable(number),
            string text => new StringVariable(text),
            bool flag => new BoolVariable(flag),
            LocalizedString nested => nested,
            EngineObject item => new ObjectVariable(item),
            _ => null,
        };
        if (variable is not null)
            entry.Set(key, variable);
        if (!dontRefresh)
            RefreshString();
    }

    /// <summary>Does nothing when the argument already is the very same object.</summary>
    public bool SetArgIfNeeded(string key, object? value, bool dontRefresh = false)
    {
        if (entry.Get(key) is { } known && ReferenceEquals(known.GetSourceValue(null!), value))
            return false;
        SetArg(key, value, dontRefresh);
        return true;
    }

    /// <summary>Uses another entry's text as an argument.</summary>
    public void SetLocalizedArg(string key, string table, string value, bool dontRefresh = false) =>
        SetArg(key, new LocalizedString(table, value), dontRefresh);

    /// <summary>Sets the text with arguments by position. Does nothing when text and arguments are the same as before, unless forced.</summary>
    public void SetTextWithArgs(string key, bool forced, params object?[]? args)
    {
        var map = new Dictionary<string, object?>();
        for (var i = 0; i < (args?.Length ?? 0); i++)
            map.Add(i.ToString(System.Globalization.CultureInfo.InvariantCulture), args![i]);
        if (forced || !TextAndArgsEqual(key, map))
            SetTextWithArgs(key, map);
    }

    public void SetTextWithArgs(string key, IReadOnlyDictionary<string, object?>? args)
    {
        entry.Clear();
        foreach (var (name, value) in args ?? new Dictionary<string, object?>())
            SetArg(name, value, dontRefresh: true);
        if (!Refer(key))
            RefreshString();
    }

    public void SetTextWithArgs(string key, IList<string?>? args) => SetTextWithArgs(key, forced: true, args?.Cast<object?>().ToArray());

    public bool TextAndArgsEqual(string key, IReadOnlyDictionary<string, object?>? args)
    {
        var (table, name) = GetTableAndEntryFromPath(key);
        return (string.IsNullOrEmpty(table) || table == entry.Table) && name == entry.Entry && (args?.All(x => ArgEqual(x.Key, x.Value)) ?? true);
    }

    public bool ArgEqual(string key, object? value) => entry.Get(key) switch
    {
        LocalizedString nested => ReferenceEquals(nested, value),
        ObjectVariable item => value is null or EngineObject && Equals(item.Value, value),
        StringVariable text => value is null or string && text.Value == value as string,
        (LongVariable or IntVariable or FloatVariable or DoubleVariable or BoolVariable) and var plain => Equals(plain.GetSourceValue(null!), value),
        _ => false,
    };

    /// <summary>Names the arguments "variable", "variable-1", "variable-2" and so on.</summary>
    public static Dictionary<string, object?> CreateVariableDictionaryFromArrayArgs(IEnumerable<object?>? args) =>
        (args ?? []).Select((value, i) => (Name: i == 0 ? "variable" : $"variable-{i}", value)).ToDictionary(x => x.Name, x => x.value);

    public void ForceMeshUpdate() => GetComponent<Label>()?.Rebuild();

    protected override void OnCreated()
    {
        if (m_Text == null)
            m_Text = GetComponentInChildren<Label>();
        RegisterBindableVariables();
    }

    protected override void OnEnabled() => RegisterChangeHandler();

    protected override void OnDisabled() => ClearChangeHandler();

    protected override void OnDestroyed()
    {
        ClearChangeHandler();
        EachBinding(static (variable, _) => variable.OnDestroy());
    }

    private bool Refer(string path)
    {
        var cut = path.IndexOf('/');
        return entry.Refer(cut > 0 ? path[..cut] : entry.Table, cut >= 0 && cut == path.Length - 1 ? entry.Entry : path[(cut + 1)..]);
    }

    private void RegisterChangeHandler()
    {
        RegisterBindableVariables();
        entry.EscapesArguments = true;
        entry.AddListener(UpdateString);
    }

    private void ClearChangeHandler()
    {
        EachBinding(static (variable, _) => variable.UnBind());
        entry.RemoveListener(UpdateString);
    }

    private void UpdateString(string value)
    {
        if (m_Text == null)
            return;
        if (!m_DontUseLocalizedFonts)
            messenger?.Send(new TextLabelChangedFallbackFontsMessage(m_Text));
        m_Text.IsMarkup = true;
        m_Text.Text = value;
        messenger?.Send(new TextLabelChangedStringMessage(m_Text));
    }

    /// <summary>Gives every variable its first value before any of them is bound.</summary>
    private void RegisterBindableVariables()
    {
        EachBinding(static (variable, self) => variable.AwakeIfNeeded(self));
        EachBinding(static (variable, self) => variable.Bind(self));
    }

    /// <summary>
    /// Calls the action for all bindable variables, including those in nested texts and groups. Visits each once, so that circular references end.
    /// </summary>
    private void EachBinding(Action<IBindingLocalizeVariable, LocalizeTextEvent> call)
    {
        if (entry.Variables.Count == 0)
            return;
        var found = Host.Lists.Take<object>();
        Add(found, entry);
        for (var i = 0; i < found.Count; i++)
        {
            if (found[i] is LocalizedString nested)
                Add(found, nested);
            else if ((found[i] as NestedVariablesGroup)?.Value is { } group)
                Add(found, group);
        }
        foreach (var variable in found)
        {
            if (variable is IBindingLocalizeVariable binding)
                call(binding, this);
        }
        Host.Lists.Give(found);
    }

    private static void Add(List<object> found, LocalizedString text)
    {
        for (var i = 0; i < text.Variables.Count; i++)
            Add(found, text.Variables[i].Variable);
    }

    private static void Add(List<object> found, VariablesGroupAsset group)
    {
        foreach (var variable in group.Variables.Values)
            Add(found, variable);
    }

    private static void Add(List<object> found, IVariable? variable)
    {
        if (variable is not null && !found.Contains(variable))
            found.Add(variable);
    }
}
