using System.Globalization;
using SmartFormat;
using SmartFormat.Core.Extensions;
using SmartFormat.Core.Settings;
using SmartFormat.Extensions;
using SmartFormat.Utilities;

namespace Nightlore.Engine;

/// <summary>
/// Fills the placeholders of a text. Sources are asked in their order; texts choose formatters by name. A placeholder that can't be filled stays as it is.
/// Text from players is always an argument, never a format, and its markup is escaped.
/// </summary>
public sealed class TextFormatter
{
    private readonly SmartFormatter formatter;
    private readonly HashSet<string> failed = [];

    internal TextFormatter(StringTables tables)
    {
        var settings = new SmartSettings
        {
            Parser = new() { ErrorAction = ParseErrorAction.MaintainTokens, ConvertCharacterStringLiterals = false },
            Formatter = new() { ErrorAction = FormatErrorAction.MaintainTokens },
        };
        settings.Parser.AddCustomSelectorChars(['$']);
        formatter = new(settings);
        // The package's own source for positions is left out: it would find the scope itself instead of its values.
        formatter.AddExtensions(new StringSource(), new ListFormatter(), new DictionarySource(), new KeyValuePairSource());
        formatter.InsertExtension(0, new VariableSource(this));
        formatter.AddExtensions(new ListFormatter(), new PluralLocalizationFormatter(), new ConditionalFormatter(),
            new IsMatchFormatter(), new ChooseFormatter(), new DefaultFormatter());
        formatter.InsertExtension(formatter.GetFormatterExtensions().Count - 1, new PlainTextFormatter(this));
        formatter.OnFormattingFailure += (_, e) =>
        {
            if (failed.Add(e.Placeholder))
                Log.Warning($"A text can't fill {e.Placeholder}");
        };
        Tables = tables;
    }

    /// <summary>The tables that the texts come from.</summary>
    public StringTables Tables { get; }

    public IReadOnlyList<ISource> Sources => formatter.GetSourceExtensions();

    /// <summary>True while a text for a label with markup is built: texts inserted into it are escaped.</summary>
    internal bool Escapes { get; private set; }

    /// <summary>The language of the text that is being built, and of all texts inserted into it.</summary>
    internal Locale? Locale { get; private set; }

    /// <summary>The outermost text that is being built. It listens to changes of all variables in it, including those of inserted texts.</summary>
    internal LocalizedString? Watcher { get; set; }

    /// <summary>Adds a source that is asked before all others.</summary>
    public void AddFirst(ISource source) => formatter.InsertExtension(0, source);

    public bool Has(string named) => formatter.GetFormatterExtensions().Any(x => x.Name == named);

    /// <summary>Adds a formatter that texts use by its name.</summary>
    public void Add(IFormatter named) => formatter.InsertExtension(0, named);

    /// <param name="arguments">A list of values, a map from name to value, or a <see cref="LocalizedString"/>.</param>
    public string Format(string text, object? arguments, Locale locale, bool escapes)
    {
        var former = (Escapes, Locale);
        (Escapes, Locale) = (escapes, locale);
        try
        {
            var scope = arguments is object?[] or LocalizedString ? arguments : arguments is null ? Array.Empty<object>() : new object?[] { arguments };
            return formatter.Format(new Rules(locale), text, [new FormatScope(scope)]);
        }
        finally
        {
            (Escapes, Locale) = former;
        }
    }

    /// <summary>Marks a text as the game's own, so that its markup is kept when it is inserted into another.</summary>
    public static object Own(string text) => new OwnText(text);

    /// <summary>The values for a text, by position or name.</summary>
    internal sealed record FormatScope(object Arguments);

    /// <summary>A text from the game's own tables, whose markup is kept.</summary>
    internal sealed record OwnText(string Text)
    {
        public override string ToString() => Text;
    }

    /// <summary>Where .NET has to do without the system's languages, no culture tells its language, on which plurals depend.</summary>
    private sealed class Rules(Locale locale) : IFormatProvider
    {
        public object? GetFormat(Type? type) => type == typeof(CustomPluralRuleProvider)
            ? new CustomPluralRuleProvider(PluralRules.GetPluralRule(locale.Code.Split('-')[0]))
            : (locale.Culture ?? CultureInfo.InvariantCulture).GetFormat(type);
    }

    /// <summary>Finds values by position or name in the caller's arguments.</summary>
    private sealed class VariableSource(TextFormatter owner) : ISource
    {
        public bool TryEvaluateSelector(ISelectorInfo selector)
        {
            object? found;
            var isKnown = selector.CurrentValue switch
            {
                FormatScope { Arguments: LocalizedString reference } => reference.TryFind(selector.SelectorText, out found),
                FormatScope { Arguments: object?[] list } => TryFind(list, selector.SelectorText, out found),
                IVariableGroup group => group.TryGetValue(selector.SelectorText, out var variable) & (found = variable) is not null,
                _ => (found = null) is not null,
            };
            if (!isKnown)
                return false;
            if (found is IVariableValueChanged changing)
                owner.Watcher?.NoteUsed(changing);
            selector.Result = found is IVariable value ? value.GetSourceValue(selector) : found;
            return true;
        }

        private static bool TryFind(object?[] list, string name, out object? found)
        {
            found = null;
            if (int.TryParse(name, out var position) && position >= 0 && position < list.Length)
            {
                found = list[position];
                return true;
            }
            foreach (var argument in list)
            {
                if (argument is IReadOnlyDictionary<string, object?> map && map.TryGetValue(name, out found)
                    || argument is IDictionary<string, object> other && other.TryGetValue(name, out found))
                {
                    return true;
                }
            }
            return false;
        }
    }

    /// <summary>Writes inserted texts. In labels with markup, it escapes those that aren't the game's own.</summary>
    private sealed class PlainTextFormatter(TextFormatter owner) : IFormatter
    {
        public string Name { get; set; } = "text";
        public bool CanAutoDetect { get; set; } = true;

        public bool TryEvaluateFormat(IFormattingInfo info)
        {
            if (info.Format is { HasNested: true } || info.CurrentValue is null or IFormattable)
                return false;
            var text = info.CurrentValue.ToString() ?? "";
            info.Write(owner.Escapes && info.CurrentValue is not OwnText ? TextMarkup.Escape(text) : text);
            return true;
        }
    }
}
