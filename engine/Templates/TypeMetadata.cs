using System.Reflection;
using System.Reflection.Metadata;
using System.Reflection.Metadata.Ecma335;

namespace Nightlore.Engine;

/// <summary>Reads which classes an assembly contains without loading them, because a start of the game needs only one in ten.</summary>
internal sealed unsafe class TypeMetadata
{
    private readonly Assembly assembly;
    private readonly MetadataReader reader;

    public TypeMetadata(Assembly assembly)
    {
        if (!assembly.TryGetRawMetadata(out var start, out var length))
            throw new InvalidOperationException($"{assembly.GetName().Name} has no metadata to read.");
        (this.assembly, reader) = (assembly, new(start, length));
    }

    /// <summary>All types that a file may name: those that can be created and aren't private.</summary>
    public IEnumerable<LazyType> Nameable
    {
        get
        {
            foreach (var handle in reader.TypeDefinitions)
            {
                var type = reader.GetTypeDefinition(handle);
                if (type.Attributes.HasFlag(TypeAttributes.Abstract) || (type.Attributes & TypeAttributes.VisibilityMask) == TypeAttributes.NestedPrivate
                    || type.GetGenericParameters().Count > 0 || reader.GetString(type.Name).StartsWith('<'))
                    continue;
                yield return new(assembly, FullNameOf(type), reader.GetString(type.Name), HasAttribute(type, nameof(TemplateNameAttribute)));
            }
        }
    }

    /// <summary>Finds classes that can be created and have an attribute, or that name an interface in their own declaration.</summary>
    public IEnumerable<Type> Find(Type wanted)
    {
        foreach (var handle in reader.TypeDefinitions)
        {
            var type = reader.GetTypeDefinition(handle);
            if (!type.Attributes.HasFlag(TypeAttributes.Abstract) && (wanted.IsInterface ? Implements(type, wanted.Name) : HasAttribute(type, wanted.Name)))
                yield return assembly.GetType(FullNameOf(type), throwOnError: true)!;
        }
    }

    /// <summary>
    /// Returns the names of all members with an attribute, by the metadata token of their class.
    /// Reflection would take more memory: it makes the runtime keep a description of every member of a class and its base classes.
    /// </summary>
    public ILookup<int, string> FindMembers(Type attribute)
    {
        var found = new HashSet<(int Owner, string Name)>();
        foreach (var handle in reader.CustomAttributes)
        {
            var mark = reader.GetCustomAttribute(handle);
            if (NameOf(mark.Parent) is var (owner, name) && IsCalled(mark, attribute.Name))
                found.Add((MetadataTokens.GetToken(owner), reader.GetString(name)));
        }
        return found.ToLookup(static x => x.Owner, static x => x.Name);
    }

    private (TypeDefinitionHandle Owner, StringHandle Name)? NameOf(EntityHandle member)
    {
        switch (member.Kind)
        {
            case HandleKind.FieldDefinition:
                var field = reader.GetFieldDefinition((FieldDefinitionHandle)member);
                return (field.GetDeclaringType(), field.Name);
            case HandleKind.MethodDefinition:
                var method = reader.GetMethodDefinition((MethodDefinitionHandle)member);
                return (method.GetDeclaringType(), method.Name);
            case HandleKind.PropertyDefinition:
                var property = reader.GetPropertyDefinition((PropertyDefinitionHandle)member);
                return (property.GetDeclaringType(), property.Name);
            default:
                return null;
        }
    }

    private bool HasAttribute(TypeDefinition type, string name)
    {
        foreach (var handle in type.GetCustomAttributes())
        {
            if (IsCalled(reader.GetCustomAttribute(handle), name))
                return true;
        }
        return false;
    }

    private bool IsCalled(CustomAttribute attribute, string name) => IsCalled(attribute.Constructor.Kind == HandleKind.MethodDefinition
        ? reader.GetMethodDefinition((MethodDefinitionHandle)attribute.Constructor).GetDeclaringType()
        : reader.GetMemberReference((MemberReferenceHandle)attribute.Constructor).Parent, name);

    private bool Implements(TypeDefinition type, string name)
    {
        foreach (var handle in type.GetInterfaceImplementations())
        {
            if (IsCalled(reader.GetInterfaceImplementation(handle).Interface, name))
                return true;
        }
        return false;
    }

    private bool IsCalled(EntityHandle type, string name) => type.Kind switch
    {
        HandleKind.TypeReference => reader.StringComparer.Equals(reader.GetTypeReference((TypeReferenceHandle)type).Name, name),
        HandleKind.TypeDefinition => reader.StringComparer.Equals(reader.GetTypeDefinition((TypeDefinitionHandle)type).Name, name),
        _ => false,
    };

    private string FullNameOf(TypeDefinition type)
    {
        var name = reader.GetString(type.Name);
        if (!type.GetDeclaringType().IsNil)
            return $"{FullNameOf(reader.GetTypeDefinition(type.GetDeclaringType()))}+{name}";
        var space = reader.GetString(type.Namespace);
        return space.Length == 0 ? name : $"{space}.{name}";
    }
}

/// <summary>A class that is loaded at its first use.</summary>
internal sealed class LazyType(Assembly assembly, string fullName, string name, bool hasOwnName)
{
    public string FullName => fullName;

    /// <summary>The name used in templates.</summary>
    public string Name => hasOwnName ? Type.GetCustomAttribute<TemplateNameAttribute>()!.Name : name;

    public Type Type => field ??= assembly.GetType(fullName, throwOnError: true)!;
}
