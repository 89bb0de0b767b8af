using System.Text.Json;
using System.Text.Json.Serialization;
using System.Text.Json.Serialization.Metadata;
using Duskmere;
using Nightlore.Server;
using Xunit;

namespace Nightlore.Tests;

/// <summary>What the build generates about records must equal what the running game would find, or files and answers change their form.</summary>
public sealed class KnownRecordTests
{
    public static TheoryData<Type> Contexts =>
        [.. new[] { typeof(CommonUtils), typeof(WorldServer), typeof(BootScene) }.SelectMany(x => x.Assembly.GetTypes())
            .Where(x => x.IsSubclassOf(typeof(JsonSerializerContext)))];

    [Theory]
    [MemberData(nameof(Contexts))]
    public void Records_known_since_the_build_look_as_if_found_out_now(Type context)
    {
        var known =
            With(JsonTypeInfoResolver.Combine((IJsonTypeInfoResolver)context.GetProperty("Default")!.GetValue(null)!, new DefaultJsonTypeInfoResolver()));
        var found = With(new DefaultJsonTypeInfoResolver());
        var seen = new HashSet<Type>();
        var open = new Stack<Type>(context.GetCustomAttributesData().Where(x => x.AttributeType == typeof(JsonSerializableAttribute))
            .Select(x => (Type)x.ConstructorArguments[0].Value!));
        var different = new List<string>();
        while (open.TryPop(out var type))
        {
            if (!seen.Add(type))
                continue;
            var info = known.GetTypeInfo(type);
            var (built, now) = (Describe(info), Describe(found.GetTypeInfo(type)));
            if (built != now)
                different.Add($"{type}\n{built}\n{now}");
            foreach (var next in info.Properties.Select(x => x.PropertyType).Concat([info.KeyType, info.ElementType]).OfType<Type>())
                open.Push(next);
        }
        Assert.True(different.Count == 0, string.Join("\n", different));
    }

    private static JsonSerializerOptions With(IJsonTypeInfoResolver records) =>
        new(CommonUtils.CreateOption_DontIgnoreDefaultProperties()) { TypeInfoResolver = records };

    /// <summary>Describes a type, including the values of a new record, which apply where a file doesn't set them.</summary>
    private static string Describe(JsonTypeInfo type) =>
        $"{type.Kind} {type.NumberHandling} {type.UnmappedMemberHandling} {type.PolymorphismOptions?.DerivedTypes.Count} {(type.Kind == JsonTypeInfoKind.None ? type.Converter.GetType() : null)}: "
        + string.Join(", ", type.Properties.Where(x => x.Get is not null || x.Set is not null)
            .Select(x =>
                $"{x.Name} {x.PropertyType} {x.Get is not null} {x.Set is not null} {x.IsRequired} {x.Order} {x.CustomConverter?.GetType()} {x.NumberHandling} {x.IsExtensionData}"))
        + (type.Kind == JsonTypeInfoKind.Object && !type.Type.IsAbstract && !type.Properties.Any(x => x.IsRequired)
            ? JsonSerializer.Serialize(JsonSerializer.Deserialize("{}", type), type) : "");
}
