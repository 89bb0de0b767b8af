/*
 * Computes a fingerprint of a type from its compiled code. Of walks from the given type to the
 * types it uses, directly or through others, as long as they are in the same module. Read turns
 * one type into text, with a name for each member and each instruction, and collects the types
 * mentioned on the way. The hashes of the single types are then joined into one.
 */
using System.Reflection;
using System.Reflection.Emit;
using System.Security.Cryptography;
using System.Text;

namespace Nightlore.Studio;

/// <summary>
/// A hash of a maker's code and of all the studio's code that it uses.
/// A new way to draw hair, for example, changes the pictures of people, but no places and no music.
/// </summary>
internal static class MakerVersion
{
    /// <summary>
    /// DeclaredOnly leaves inherited members out. They still count, because Read passes the base
    /// type to Use and it is then read by itself.
    /// </summary>
    private const BindingFlags All = BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.Static | BindingFlags.Instance | BindingFlags.DeclaredOnly;

    /// <summary>
    /// Value is a signed short, so two-byte codes would be negative keys. The mask turns them into
    /// 0xFE00 and above, as ReadSteps looks them up.
    /// </summary>
    private static readonly Dictionary<int, OpCode> codes = typeof(OpCodes).GetFields().Select(static x => (OpCode)x.GetValue(null)!)
        .ToDictionary(static x => x.Value & 0xFFFF);
    /// <summary>
    /// Keeps the result for each type while the process runs, so makers that share code do not read
    /// it again. It has no lock, so calls of Of must not overlap.
    /// </summary>
    private static readonly Dictionary<Type, Code> known = [];

    public static string Of(Type maker)
    {
        var used = new HashSet<Type> { maker };
        var waiting = new Queue<Type>(used);
        // Sorting makes the result independent of the order in which the types were found.
        var hashes = new SortedSet<string>(StringComparer.Ordinal);
        while (waiting.TryDequeue(out var type))
        {
            if (!known.TryGetValue(type, out var code))
                known[type] = code = Read(type);
            hashes.Add(code.Hash);
            // Add returns true only for a type not seen before, so types that use each other do
            // not keep the loop running.
            foreach (var next in code.Uses.Where(used.Add))
                waiting.Enqueue(next);
        }
        return Hash(string.Concat(hashes));
    }

    /// <summary>Reads the code of a class, with names instead of metadata tokens, because a new class elsewhere changes the tokens.</summary>
    private static Code Read(Type type)
    {
        var text = new StringBuilder(type.FullName);
        var uses = new HashSet<Type>();
        Use(type.BaseType);
        foreach (var field in type.GetFields(All))
            Name(field);
        foreach (var method in type.GetMembers(All).OfType<MethodBase>())
        {
            Name(method);
            // Abstract methods, for example, have no body; only their signature counts.
            if (method.GetMethodBody() is not { } body)
                continue;
            foreach (var local in body.LocalVariables)
                Use(local.LocalType);
            ReadSteps(method, body.GetILAsByteArray()!);
        }
        return new(Hash(text.ToString()), uses);

        void ReadSteps(MethodBase method, byte[] steps)
        {
            // Tokens in generic code can refer to type parameters, and ResolveMember needs these
            // arguments to resolve them.
            var typeArguments = method.DeclaringType!.IsGenericType ? method.DeclaringType.GetGenericArguments() : null;
            var methodArguments = method.IsGenericMethod ? method.GetGenericArguments() : null;
            for (var at = 0; at < steps.Length;)
            {
                // 0xFE announces a second byte: FE 01 becomes 0xFE01, which is ceq. Size is then
                // 2, so the operand begins after both bytes.
                var code = codes[steps[at] == 0xFE ? 0xFE00 | steps[at + 1] : steps[at]];
                at += code.Size;
                text.Append(code.Name);
                switch (code.OperandType)
                {
                    case OperandType.InlineField or OperandType.InlineMethod or OperandType.InlineTok or OperandType.InlineType:
                        Name(method.Module.ResolveMember(BitConverter.ToInt32(steps, at), typeArguments, methodArguments)!);
                        break;
                    case OperandType.InlineString:
                        text.Append(method.Module.ResolveString(BitConverter.ToInt32(steps, at)));
                        break;
                    case OperandType.InlineSig:
                        break;
                    default:
                        // Numbers, local indexes and jump distances go in as raw bytes, since they
                        // contain no tokens.
                        text.Append(Convert.ToHexString(steps, at, SizeOf(code.OperandType, steps, at)));
                        break;
                }
                // Must skip exactly the operand, even one that added no text, or the next byte
                // would be read as a wrong instruction.
                at += SizeOf(code.OperandType, steps, at);
            }
        }

        void Name(MemberInfo member)
        {
            // The member's own text includes its parameter types, so overloads stay distinct.
            text.Append('\n').Append(member.DeclaringType?.FullName).Append('.').Append(member);
            switch (member)
            {
                case Type named: Use(named); break;
                case FieldInfo field: Use(field.DeclaringType); Use(field.FieldType); break;
                case MethodBase method:
                    Use(method.DeclaringType);
                    foreach (var argument in method.IsGenericMethod ? method.GetGenericArguments() : [])
                        Use(argument);
                    foreach (var parameter in method.GetParameters())
                        Use(parameter.ParameterType);
                    Use((method as MethodInfo)?.ReturnType);
                    break;
            }
        }

        void Use(Type? other)
        {
            if (other is null || other.IsGenericParameter)
                return;
            if (other.HasElementType)
                Use(other.GetElementType());
            foreach (var argument in other.IsConstructedGenericType ? other.GetGenericArguments() : [])
                Use(argument);
            // The compiler's own class contains constants of all classes. The names of its fields already depend on their values.
            if (other.Module == type.Module && !other.HasElementType && !other.Name.StartsWith("<PrivateImpl", StringComparison.Ordinal)
                && other.DeclaringType?.Name.StartsWith("<PrivateImpl", StringComparison.Ordinal) != true)
            {
                // Generic types are kept as their definition, so that differently filled forms are
                // read once. Their arguments were already followed above.
                uses.Add(other.IsConstructedGenericType ? other.GetGenericTypeDefinition() : other);
            }
        }
    }

    private static int SizeOf(OperandType type, byte[] steps, int at) => type switch
    {
        OperandType.InlineNone => 0,
        OperandType.ShortInlineBrTarget or OperandType.ShortInlineI or OperandType.ShortInlineVar => 1,
        OperandType.InlineVar => 2,
        OperandType.InlineI8 or OperandType.InlineR => 8,
        OperandType.InlineSwitch => 4 + (4 * BitConverter.ToInt32(steps, at)),
        _ => 4,
    };

    private static string Hash(string text) => Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes(text)));

    private sealed record Code(string Hash, HashSet<Type> Uses);
}
