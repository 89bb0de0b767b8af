/*
 * Checks the bindings written in templates against the types they are bound to. The test walks the
 * components of each template, BindingsOf collects their binding texts through AuthoredValuesOf,
 * and Leads follows each path member by member. Faults are gathered and reported together, so one
 * run shows them all.
 */
using System.Collections;
using System.Reflection;
using Brindle;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.Shell;

public sealed class TemplateBindingTests
{
    /// <summary>
    /// Used twice: to tell which authored values may hold bindings of their own, and to find the
    /// classes that derive from a declared type.
    /// </summary>
    private static readonly HashSet<Type> types = [.. TypeRegistry.Assemblies.Append(typeof(Brindle.Battle.Monster).Assembly).SelectMany(x => x.GetTypes())];

    /// <summary>A way that leads nowhere shows nothing and says nothing, so a slip of the pen is found here.</summary>
    [Fact]
    public void Every_binding_in_a_template_leads_to_a_member()
    {
        using var host = new Host();
        ContentFolder.Use(host, ContentFolder.Find());
        var templates = host.Part<TemplateLibrary>();
        var (faults, count) = (new List<string>(), 0);
        foreach (var name in templates.Names)
        {
            foreach (var component in templates.Get(name).GetComponentsInChildren<Component>())
            {
                foreach (var binding in BindingsOf(component))
                {
                    // Without a source the template is a part of another one, whose source is not known here.
                    if (!BindingUtility.TryParse(binding, out var path, out var kind, out var source)
                        || !BindingUtility.TryGetBindingDataContextProvider(component.Transform, kind, source, out var provider))
                        continue;
                    // A cell that stands in its screen may get its component from the list.
                    if (path.StartsWith("Item") && provider is not IListElement)
                        continue;
                    count++;
                    // Members are looked up on the view model type where the provider has one,
                    // otherwise on the provider's own class.
                    var type = BindingUtility.FindViewModelType(provider.GetType()) ?? provider.GetType();
                    // For a path of two parts, the first must be a member of the type or of a
                    // class derived from it, and the second a member of what the first yields. An
                    // empty rest or an unknown type counts as found.
                    if (!Leads(type, PropertyPath.Parse(path)))
                        faults.Add($"{name}: {component} is bound to '{binding}', and {type.Name} has no such thing");
                }
            }
        }
        Assert.True(faults.Count == 0, string.Join('\n', faults.Distinct()));
        // Guards against passing with nothing checked, as when no templates are found or the
        // filters above skip too much.
        Assert.True(count > 100, $"Only {count} bindings were found.");
    }

    private static IEnumerable<string?> BindingsOf(object part)
    {
        foreach (var value in AuthoredValuesOf(part))
        {
            if (value is IBindingReference reference)
                yield return reference.Binding;
            // Goes down only into plain values of known types. Engine objects are left out, as
            // following references between them could leave the component or run in circles.
            if (value is EngineObject || !types.Contains(value.GetType()))
                continue;
            foreach (var inner in BindingsOf(value))
                yield return inner;
        }
    }

    private static IEnumerable<object> AuthoredValuesOf(object part)
    {
        // Reflection does not return private fields of base classes, so each class in the chain is
        // asked for the fields that it declares itself.
        for (var type = part.GetType(); type is not null; type = type.BaseType)
        {
            foreach (var field in type.GetFields(BindingFlags.Instance | BindingFlags.NonPublic | BindingFlags.Public | BindingFlags.DeclaredOnly))
            {
                if (!field.IsDefined(typeof(AuthoredAttribute)))
                    continue;
                // A list gives its elements and a single value is wrapped in an array, so both
                // take the same path. Null elements and empty fields are dropped.
                foreach (var value in field.GetValue(part) is var whole && whole is IList list ? list : new[] { whole })
                {
                    if (value is not null)
                        yield return value;
                }
            }
        }
    }

    /// <summary>An item may be of any class that derives from the declared one.</summary>
    private static bool Leads(Type? type, ArraySegment<PropertyPathPart> way) =>
        way.Count == 0 || type is null
        || types.Where(x => x.IsAssignableTo(type)).Append(type).Any(x => BindingCache.TryGetBindingTypeInfo(x, way[0], out var member) && Leads(member.BindingType, way[1..]));
}
