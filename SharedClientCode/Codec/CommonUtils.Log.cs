using System.Text.Json;
using System.Text.Json.Serialization.Metadata;

namespace Duskmere;

public static partial class CommonUtils
{
    private static readonly JsonSerializerOptions optionsForLog = new(options)
    {
        TypeInfoResolver = options.TypeInfoResolver!.WithAddedModifier(LeaveOutSecrets),
    };

    /// <summary>The only form in which a request or an answer may reach a log: without its <see cref="SecretAttribute">secrets</see>.</summary>
    public static string SerializeForLog(object o) => Serialize(o, optionsForLog);

    private static void LeaveOutSecrets(JsonTypeInfo type)
    {
        foreach (var property in type.Properties)
        {
            if (property.AttributeProvider?.IsDefined(typeof(SecretAttribute), inherit: true) == true)
            {
                property.ShouldSerialize = (_, _) => false;
            }
        }
    }
}
