using System.Collections;
using System.Text.Json;
using System.Text.RegularExpressions;
using Duskmere;
using Xunit;

namespace Nightlore.Tests.Wire;

/// <summary>Tests every request and answer there is, also those added later.</summary>
public class WireTests
{
    private static readonly Type[] requests = Derived(typeof(GameRequest));
    private static readonly Type[] responses = [typeof(GameResponse), .. Derived(typeof(GameResponse))];

    /// <summary>All other types that are sent on their own.</summary>
    private static readonly Type[] others = [typeof(StreamPacket), typeof(WarClient), typeof(WarClientCosmetics),
        typeof(WarCachedDataClient), typeof(ChatMessage), typeof(ChatVariable)];

    private static readonly JsonSerializerOptions serializer = Serializer();

    public static TheoryData<Type> Sent => [.. requests, .. responses, .. others];

    [Theory]
    [MemberData(nameof(Sent))]
    public void Every_member_survives_the_trip(Type type)
    {
        var sent = new Filler().Fill(type);

        var received = typeof(CommonUtils).GetMethods()
            .Single(method => method.Name == nameof(CommonUtils.DeserializeBinary) && method.GetParameters().Length == 1)
            .MakeGenericMethod(type)
            .Invoke(null, [CommonUtils.SerializeBinary(sent)]);

        AssertSame(sent, received, type.Name);
    }

    [Fact]
    public void Each_request_has_its_answer()
    {
        var names = responses.Select(type => type.Name).ToHashSet();

        var unanswered = requests.Select(type => type.Name)
            .Where(name => !names.Contains(name[..^"Request".Length] + "Response"))
            .Where(name => !name.StartsWith("Improve") && name != nameof(ResetCommonEquipableRequest));

        Assert.Empty(unanswered);
        Assert.All(requests, type => Assert.Equal(("Duskmere", true), (type.Namespace, type.Name.EndsWith("Request"))));
    }

    [Fact]
    public void Only_who_has_no_session_yet_is_answered_without_one()
    {
        var open = requests.Where(type => !((GameRequest)Activator.CreateInstance(type)!).RequireValidation()).Select(type => type.Name);

        Assert.Equal([nameof(AccountsRequest), nameof(CreateRequest), nameof(RestoreRequest), nameof(WarCacheRequest)], open);
    }

    [Fact]
    public void No_log_shows_what_opens_an_account_or_a_room()
    {
        var secret = new Regex("Password$|(Restore|Verify|^R)Code$|Clid$|^Session$|Token$|Phone|^Adid$|^Account$");

        foreach (var type in WireTypes().Values.Where(type => !type.IsEnum))
        {
            Assert.All(
                type.GetProperties().Where(member => secret.IsMatch(member.Name) && member.PropertyType != typeof(bool)),
                member => Assert.True(member.IsDefined(typeof(SecretAttribute), inherit: true), $"{type.Name}.{member.Name}"));
        }

        var request = new CreateRequest { Session = "s3", Account = "c0de", Lang = "en" };
        Assert.Equal("""{"Lang":"en"}""", CommonUtils.SerializeForLog(request));

        const string Word = "between us";
        GameRequest[] letters =
        [
            new ChatRequest { ChatMessage = new() { ChatBody = Word } }, new FeedbackRequest { Comment = Word }, new CommentsRequest { Text = Word },
            new UserSettingsRequest { PrivateName = Word }, new GuildCommandRequest { GuildUpdateSettings = new() { Message = Word } },
        ];
        Assert.All(letters, x => Assert.DoesNotContain(Word, CommonUtils.SerializeForLog(x)));
    }

    /// <summary>
    /// The server of one version talks to clients of another, so a name or type that changes here breaks them. If the change is
    /// intended, replace the old file with the new one, whose path the failure prints.
    /// </summary>
    [Fact]
    public void What_is_sent_has_not_changed_unnoticed()
    {
        var forms = string.Join('\n', WireTypes().Values.Select(Form)) + "\n";

        var committed = File.ReadAllText(Path.Combine(AppContext.BaseDirectory, "Wire", "wire-forms.txt")).ReplaceLineEndings("\n");
        if (forms != committed)
        {
            var found = Path.Combine(AppContext.BaseDirectory, "wire-forms.new.txt");
            File.WriteAllText(found, forms);
            Assert.Fail($"What is sent has changed. Compare tests/shared/Wire/wire-forms.txt with {found}:\n"
                + string.Join('\n',
                    forms.Split('\n').Except(committed.Split('\n')).Concat(committed.Split('\n').Except(forms.Split('\n')).Select(line => "was: " + line))));
        }
    }

    private static JsonSerializerOptions Serializer()
    {
        var options = CommonUtils.CreateOption_DontIgnoreDefaultProperties();
        options.MakeReadOnly(populateMissingResolver: true);
        return options;
    }

    private static Type[] Derived(Type ancestor) =>
        [.. ancestor.Assembly.GetTypes().Where(type => type.IsSubclassOf(ancestor) && !type.IsAbstract).OrderBy(type => type.Name, StringComparer.Ordinal)];

    private static void AssertSame(object? expected, object? actual, string place)
    {
        if (expected is null or string || (expected.GetType().IsValueType && !Filler.Members(expected.GetType()).Any()))
        {
            Assert.True(Equals(expected, actual), $"{place}: sent {expected ?? "nothing"}, received {actual ?? "nothing"}");
            return;
        }

        Assert.True(actual?.GetType() == expected.GetType(), $"{place}: sent {expected.GetType().Name}, received {actual?.GetType().Name ?? "nothing"}");
        if (expected is IDictionary sentMap)
        {
            Assert.Equal(sentMap.Count, ((IDictionary)actual!).Count);
            foreach (var key in sentMap.Keys)
            {
                AssertSame(sentMap[key], ((IDictionary)actual)[key], $"{place}[{key}]");
            }

            return;
        }

        if (expected is IEnumerable sentItems)
        {
            var (sent, received) = (sentItems.Cast<object>().ToList(), ((IEnumerable)actual!).Cast<object>().ToList());
            Assert.Equal(sent.Count, received.Count);
            for (var i = 0; i < sent.Count; i++)
            {
                AssertSame(sent[i], received[i], $"{place}[{i}]");
            }

            return;
        }

        foreach (var member in Filler.Members(expected.GetType()))
        {
            AssertSame(member.GetValue(expected), member.GetValue(actual), $"{place}.{member.Name}");
        }
    }

    /// <summary>Every type of ours that a request, an answer or a message can hold.</summary>
    private static SortedDictionary<string, Type> WireTypes()
    {
        var found = new SortedDictionary<string, Type>(StringComparer.Ordinal);
        var waiting = new Queue<Type>([.. requests, .. responses, .. others]);
        while (waiting.TryDequeue(out var type))
        {
            if (type.IsArray)
            {
                waiting.Enqueue(type.GetElementType()!);
            }
            else if (type.IsGenericType)
            {
                Array.ForEach(type.GetGenericArguments(), waiting.Enqueue);
            }
            else if (type.Assembly == typeof(GameRequest).Assembly && found.TryAdd(type.Name, type) && !type.IsEnum)
            {
                waiting.Enqueue(type.BaseType!);
                foreach (var member in serializer.GetTypeInfo(type).Properties.Where(member => member.Get != null))
                {
                    waiting.Enqueue(member.PropertyType);
                }
            }
        }

        return found;
    }

    /// <summary>The members that a type adds to its ancestor's, as the serializer sees them; for an enumeration, names and numbers.</summary>
    private static string Form(Type type)
    {
        if (type.IsEnum)
        {
            return $"{type.Name}: {string.Join(", ", Enum.GetValues(type).Cast<object>().Select(value => $"{value} {Convert.ToInt64(value)}"))}";
        }

        var ancestor = type.BaseType!.Assembly == type.Assembly ? $" ({type.BaseType.Name})" : "";
        var members = serializer.GetTypeInfo(type).Properties
            .Where(member => member.Get != null && member.DeclaringType == type)
            .OrderBy(member => member.Name, StringComparer.Ordinal)
            .Select(member => $"{member.Name} {Name(member.PropertyType)}{(member.Set == null ? " (written only)" : "")}");
        return $"{type.Name}{ancestor}: {string.Join(", ", members)}".TrimEnd();
    }

    private static string Name(Type type)
    {
        if (Nullable.GetUnderlyingType(type) is { } optional)
        {
            return Name(optional) + "?";
        }

        return type.IsArray ? Name(type.GetElementType()!) + "[]"
            : type.IsGenericType ? $"{type.Name[..type.Name.IndexOf('`')]}<{string.Join(" ", type.GetGenericArguments().Select(Name))}>"
            : type.Name;
    }
}
