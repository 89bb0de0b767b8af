/*
 * Turns the XML of one template into a tree of detached objects in two passes. Build and BuildPart
 * first walk the elements, create objects and components, and collect ids; values, overrides and
 * event wiring are queued meanwhile. Load then runs the queue, when every id of the file is known,
 * and looks for required fields left empty. Mistakes are gathered along the way instead of
 * stopping the work, and end in one TemplateException that carries the tree as far as it got. Ids,
 * queue and mistakes belong to a single file, so each load takes a new instance.
 */
using System.Xml;
using System.Xml.Linq;

namespace Nightlore.Engine;

/// <summary>
/// Builds one template from its file. Lower-case elements are structure, capitalised ones are components,
/// attributes are authored fields. All mistakes of a file are reported together.
/// </summary>
internal sealed class TemplateLoader(TemplateLibrary library, TemplateValueParser values, string file)
{
    /// <summary>
    /// Elements that are an object with a layout component in one. The value is the component's
    /// name in TypeRegistry.
    /// </summary>
    private static readonly Dictionary<string, string> groups = new() { ["column"] = "ColumnGroup", ["row"] = "RowGroup", ["grid"] = "GridGroup" };
    /// <summary>
    /// Elements that create an object. They may be the root of a file or stand inside another
    /// object.
    /// </summary>
    private static readonly string[] structure = ["object", "column", "row", "grid", "use"];
    /// <summary>
    /// Attributes that are accepted on such an element besides those of RectAttributes. They are
    /// read in Build, SetObject, Register and Use, so Place lets them pass and AddGroup keeps them
    /// off the group.
    /// </summary>
    private static readonly string[] ownAttributes = ["id", "name", "layer", "active", "tag", "template"];

    /// <summary>
    /// Complete lines with place and message. Those of a used template keep the place in their own
    /// file.
    /// </summary>
    private readonly List<string> mistakes = [];
    /// <summary>
    /// Work that may refer to ids further down in the file. It runs in the order it was added, and
    /// must not add to this list while it runs, as Load is enumerating it then.
    /// </summary>
    private readonly List<Action> deferred = [];
    /// <summary>
    /// Objects by id. The id of a component's element leads to the object that holds it.
    /// </summary>
    private readonly Dictionary<string, SceneObject> ids = [];
    /// <summary>
    /// Roots that came from 'use', placeholders included. Their inner parts aren't written in this
    /// file, so FindOn may search below them and children may go to a frame's slot.
    /// </summary>
    private readonly HashSet<SceneObject> used = [];
    /// <summary>
    /// Components that already have an element of their own here. A further element of the same
    /// type then adds another component instead of changing the first.
    /// </summary>
    private readonly HashSet<Component> declared = [];

    /// <summary>Empty objects in place of used templates that couldn't be loaded. Parts that are missing in them aren't reported as mistakes.</summary>
    private readonly HashSet<SceneObject> placeholders = [];

    /// <summary>Fields that the file sets, even if the value is wrong. They aren't reported as missing.</summary>
    private readonly HashSet<(object Target, string Field)> assigned = [];

    /// <summary>
    /// Throws at once when the XML can't be parsed, since there is no tree to check; other mistakes
    /// wait until the end.
    /// </summary>
    public SceneObject Load(string text)
    {
        XElement source;
        try
        {
            // Without SetLineInfo the elements and attributes would carry no position, and
            // OriginOf could give no line.
            source = XDocument.Parse(text, LoadOptions.SetLineInfo).Root!;
        }
        catch (XmlException e)
        {
            var place = e.Message.LastIndexOf(" Line ", StringComparison.Ordinal);
            throw new TemplateException(file, [$"{file}({e.LineNumber},{e.LinePosition}): {(place < 0 ? e.Message : e.Message[..place])}"]);
        }

        // Loading goes on after this mistake: Build treats an unknown root like 'object', so the
        // rest of the file is still checked.
        if (Array.IndexOf(structure, source.Name.LocalName) < 0)
            Mistake(source,
                $"a template is one of {string.Join(", ", structure)}, not '{source.Name.LocalName}'{NearMiss.Hint(source.Name.LocalName, structure)}");
        var root = Build(source, null);
        foreach (var action in deferred)
            action();
        // Must follow the queue, which fills the fields and notes in 'assigned' which ones the
        // file mentions.
        FindMissing(root, source);
        // A broken template used twice hands over the same lines twice, hence Distinct.
        if (mistakes.Count > 0)
            throw new TemplateException(file, [.. mistakes.Distinct()]) { Readable = root };
        return root;
    }

    private void Mistake(XObject at, string message) => mistakes.Add($"{OriginOf(at)}: {message}");

    /// <summary>
    /// The position is that of the attribute if one is passed, otherwise of the element, so pass
    /// the narrowest one at hand.
    /// </summary>
    private TemplateOrigin OriginOf(XObject at) => new(file, ((IXmlLineInfo)at).LineNumber, ((IXmlLineInfo)at).LinePosition);

    /// <summary>
    /// Creates the object of an element, then its parts in file order. The object's own id, layer
    /// and placement are dealt with before its children are built.
    /// </summary>
    private SceneObject Build(XElement element, SceneObject? parent)
    {
        // An id doubles as the name. Without either, a used template keeps the name it has, and
        // other objects are called after the file.
        var name = (string?)element.Attribute("name") ?? (string?)element.Attribute("id");
        SceneObject item;
        if (element.Name.LocalName == "use")
        {
            item = Use(element);
            item.Name = name ?? item.Name;
            used.Add(item);
        }
        else
        {
            // A 'transform' child asks for an object without a rect. This must be known before the
            // object is created, so it is looked up ahead of the other parts.
            var isPlain = element.Element("transform") is not null;
            item = SceneObject.Detached(name ?? Path.GetFileNameWithoutExtension(file), rect: !isPlain);
            // Children copy the parent's layer as it is now. A layer given by 'set' comes later,
            // from the queue, and doesn't reach children already built.
            item.Layer = parent?.Layer ?? Layers.UI;
        }

        parent?.Transform.Adopt(item.Transform);
        if (item.Transform is RectTransform rect)
            rect.ParentSizeChanged();
        Register(item, element);
        SetObject(item, element);

        // The same unknown attribute is a mistake on 'object' but a field of the layout component
        // on 'column', so the two paths check attributes differently.
        if (groups.TryGetValue(element.Name.LocalName, out var group))
            AddGroup(item, element, group);
        else
            Place(item, element, ownAttributes);
        foreach (var child in element.Elements())
            BuildPart(item, child);
        return item;
    }

    /// <summary>
    /// Handles one child element by its name. It is also called for the elements inside a 'set',
    /// with the descendant named by 'on' as the item.
    /// </summary>
    private void BuildPart(SceneObject item, XElement element)
    {
        switch (element.Name.LocalName)
        {
            case var name when Array.IndexOf(structure, name) >= 0:
                // The slot counts where the frame is used. In the frame's own file the item isn't
                // in 'used', so its children are placed directly below it and can form the frame.
                Build(element, used.Contains(item) && item.GetComponent<TemplateFrame>() is { } frame ? frame.Slot : item);
                break;
            case "rect" or "transform":
                Place(item, element, []);
                break;
            case "set":
                // Elements inside 'set' are built now, not queued, so that their ids exist when
                // references are resolved. If the descendant isn't found, they are skipped here
                // and Override reports it.
                if (element.HasElements && FindDescendant(item, (string?)element.Attribute("on") ?? "") is { } changed)
                {
                    foreach (var part in element.Elements())
                        BuildPart(changed, part);
                }
                deferred.Add(() => Override(item, element));
                break;
            case "on":
                deferred.Add(() => Wire(item, element));
                break;
            // An XML name has at least one character, so the index is in range.
            case var name when char.IsUpper(name[0]):
                AddComponent(item, element);
                break;
            case var name:
                Mistake(element, $"no element is called '{name}'{NearMiss.Hint(name, [.. structure, "rect", "transform", "set", "on"])}");
                break;
        }
    }

    /// <summary>
    /// Returns an object in each case. After a failure it is an empty placeholder, which lets the
    /// rest of the file be checked.
    /// </summary>
    private SceneObject Use(XElement element)
    {
        var address = (string?)element.Attribute("template");
        if (address is null)
        {
            Mistake(element, "'use' needs the attribute 'template'");
            return Unknown();
        }
        try
        {
            // The library hands out one shared tree for a name, so it is copied before this file
            // changes it.
            return ObjectCopier.Copy(library.Get(address));
        }
        catch (TemplateException e)
        {
            // The lines are taken over as they are, because they point to the file that has to be
            // corrected.
            mistakes.AddRange(e.Mistakes);
            return Unknown();
        }
        catch (Exception e) when (e is FileNotFoundException or InvalidOperationException)
        {
            // Covers an unknown name and a circle. If A uses B and B uses A, the library refuses A
            // while B loads; B reports that at its own 'use', and A takes over the line.
            Mistake(element, e.Message);
            return Unknown();
        }

        SceneObject Unknown()
        {
            var item = SceneObject.Detached("Unknown", rect: true);
            placeholders.Add(item);
            return item;
        }
    }

    /// <summary>
    /// Applies to new objects and, through Override, to those that a 'set' changes. An attribute
    /// that is left out changes nothing.
    /// </summary>
    private void SetObject(SceneObject item, XElement element)
    {
        if (element.Attribute("active") is { } active)
            Try(active, () => item.SetActive((bool)values.Read(typeof(bool), active.Value)!));
        if (element.Attribute("tag") is { } tag)
            item.Tag = tag.Value;
        if (element.Attribute("layer") is not { } layer)
            return;
        // A number is taken as it is, other text is looked up as a name. Both pass the same check
        // of 0 to 31, so "32" is reported like an unknown name.
        var number = int.TryParse(layer.Value, out var given) ? given : Layers.Find(layer.Value);
        if (number is < 0 or > 31)
            Mistake(layer, $"no layer is called '{layer.Value}'");
        else
            item.Layer = number;
    }

    /// <summary>Reports unknown attributes, and applies those that place the object in their fixed order rather than the file's.</summary>
    private void Place(SceneObject item, XElement element, string[] others)
    {
        foreach (var attribute in element.Attributes())
        {
            var name = attribute.Name.LocalName;
            if (Array.IndexOf(RectAttributes.Names, name) < 0 && Array.IndexOf(others, name) < 0)
                Mistake(attribute, $"no attribute of '{element.Name.LocalName}' is called '{name}'{NearMiss.Hint(name, [.. RectAttributes.Names, .. others])}");
        }
        PlaceRect(item, element);
    }

    /// <summary>
    /// Doesn't check for unknown attributes: Place has reported them before, and AddGroup passes
    /// them on as fields.
    /// </summary>
    private void PlaceRect(SceneObject item, XElement element)
    {
        foreach (var name in RectAttributes.Names)
        {
            if (element.Attribute(name) is { } attribute)
                Try(attribute, () => RectAttributes.Apply(item.Transform, name, attribute.Value, values));
        }
    }

    /// <summary>
    /// The first element with an id keeps it, so references still resolve while the second is
    /// reported.
    /// </summary>
    private void Register(SceneObject item, XElement element)
    {
        if (element.Attribute("id") is { } id && !ids.TryAdd(id.Value, item))
            Mistake(id, $"the id '{id.Value}' is taken");
    }

    /// <summary>Adds the layout group of a column, row or grid. Attributes that don't place the object are set on the group.</summary>
    private void AddGroup(SceneObject item, XElement element, string group)
    {
        if (TypeRegistry.Find(group, typeof(Component)) is not { } type)
        {
            Mistake(element, $"no component is called '{group}'");
            return;
        }

        var component = item.AddComponent(type);
        component.Origin = OriginOf(element);
        PlaceRect(item, element);
        foreach (var attribute in element.Attributes())
        {
            var name = attribute.Name.LocalName;
            // What is left must be a field of the group; SetField reports it if there is none of
            // that name.
            if (Array.IndexOf(RectAttributes.Names, name) < 0 && Array.IndexOf(ownAttributes, name) < 0)
                deferred.Add(() => SetField(component, name, attribute));
        }
    }

    private void AddComponent(SceneObject item, XElement element)
    {
        var name = element.Name.LocalName;
        if (FindComponent(name, element) is not { } type)
            return;

        // Reuse comes first, so that an element for a component of a used template changes that
        // one. On other objects the type must match exactly; a mere subclass doesn't count.
        var component = FindUndeclared(item, type) ?? item.AddComponent(type);
        declared.Add(component);
        component.Origin = OriginOf(element);
        if (element.Attribute("enabled") is { } enabled)
            Try(enabled, () => component.Enabled = (bool)values.Read(typeof(bool), enabled.Value)!);
        Register(item, element);
        SetFields(component, element);
    }

    /// <summary>Finds a component that the file hasn't mentioned yet: it came with a used template, or because another component requires it.</summary>
    private Component? FindUndeclared(SceneObject item, Type type) =>
        item.GetComponent(type) is { } existing && !declared.Contains(existing) && (used.Contains(item) || existing.GetType() == type) ? existing : null;

    /// <summary>
    /// Returns null after reporting the mistake itself, so callers just stop and add no message of
    /// their own.
    /// </summary>
    private Type? FindComponent(string name, XObject at)
    {
        try
        {
            if (TypeRegistry.Find(name, typeof(Component)) is { } type)
                return type;
            Mistake(at, $"no component is called '{name}'{NearMiss.Hint(name, TypeRegistry.NamesOf(typeof(Component)))}");
        }
        catch (InvalidOperationException e)
        {
            Mistake(at, e.Message);
        }
        return null;
    }

    /// <summary>
    /// Queues attributes as simple fields and child elements as lists or records. 'enabled' and
    /// 'id' were already handled by AddComponent.
    /// </summary>
    private void SetFields(object target, XElement element)
    {
        foreach (var attribute in element.Attributes())
        {
            if (attribute.Name.LocalName is not ("enabled" or "id" or "type"))
                deferred.Add(() => SetField(target, attribute.Name.LocalName, attribute));
        }
        foreach (var child in element.Elements())
            deferred.Add(() => SetNested(target, child));
    }

    private AuthoredField? FindField(object target, string name, XObject at)
    {
        var type = AuthoredType.Of(target.GetType());
        var field = type.Find(name);
        if (field is null)
            Mistake(at, $"{target.GetType().Name} has no field '{name}'{NearMiss.Hint(name, type.Fields.Select(x => x.Name))}");
        return field;
    }

    private void SetField(object target, string name, XAttribute attribute)
    {
        // Noted before anything can fail, so that a wrong value isn't also reported as a missing
        // field.
        assigned.Add((target, name));
        if (FindField(target, name, attribute) is not { } field)
            return;
        // The origin moves to the attribute set last, so later messages about the component point
        // there.
        if (target is Component component)
            component.Origin = OriginOf(attribute);
        Try(attribute, () => field.Field.SetValue(target, ReadValue(field.Type, attribute.Value)));
    }

    /// <summary>Sets a list or record from an element. The entries are elements too, and their attributes are fields.</summary>
    private void SetNested(object target, XElement element)
    {
        assigned.Add((target, element.Name.LocalName));
        if (FindField(target, element.Name.LocalName, element) is not { } field)
            return;
        Try(element, () => field.Field.SetValue(target, ReadElement(field.Type, element)));
    }

    /// <summary>
    /// Tries the forms in turn: a list, a single value in 'value', a single value as text, and last
    /// a record. `&lt;Speed value="3"/&gt;` and `&lt;Speed&gt;3&lt;/Speed&gt;` both read "3".
    /// </summary>
    private object? ReadElement(Type type, XElement element)
    {
        // An entry that throws leaves the whole list unset, as the exception passes through to
        // SetNested. A wrong field inside an entry is caught on its own.
        if (TemplateValueParser.ElementOf(type) is { } entryType)
            return TemplateValueParser.ListOf(type, entryType, element.Elements().Select(x => ReadElement(entryType, x)));

        if (element.Attribute("value") is { } value && !element.HasElements)
            return ReadValue(type, value.Value);
        // An empty element of an abstract record type isn't read as text, since its name may be
        // what selects the class.
        if (!element.HasAttributes && !element.HasElements && !(type.IsAbstract && AuthoredType.IsRecord(type)))
            return ReadValue(type, element.Value);

        // The element of an entry may have the name of its class, as those of components do.
        var actual = TypeRegistry.Find((string?)element.Attribute("type") ?? element.Name.LocalName, type) ?? (element.Attribute("type") is null ? type : null);
        // Null means that 'type' names no known class. Without 'type' the field's own type is the
        // fallback, which fails here if it is abstract.
        if (actual is null || actual.IsAbstract)
        {
            var known = TypeRegistry.NamesOf(type);
            throw new FormatException(
                $"'{element.Name.LocalName}' must name its 'type', one of {string.Join(", ", known)}{NearMiss.Hint(element.Name.LocalName, known)}");
        }
        // The class needs a constructor without parameters, which may be non-public.
        var record = Activator.CreateInstance(actual, nonPublic: true)!;
        SetRecord(record, element);
        return record;
    }

    /// <summary>
    /// Sets fields directly, as it runs from the queue, when the ids are complete.
    /// </summary>
    private void SetRecord(object record, XElement element)
    {
        foreach (var attribute in element.Attributes().Where(x => x.Name.LocalName != "type"))
            SetField(record, attribute.Name.LocalName, attribute);
        foreach (var child in element.Elements())
            SetNested(record, child);
        // Records are checked here because FindMissing looks at the fields of components, not into
        // the records they hold.
        foreach (var field in AuthoredType.Of(record.GetType()).Fields)
        {
            if (IsMissing(record, field))
                Mistake(element, $"{record.GetType().Name} needs its field '{field.Name}'");
        }
    }

    private object? ReadValue(Type type, string text)
    {
        if (text.StartsWith('@') && (typeof(EngineObject).IsAssignableFrom(type) || type.IsInterface || type == typeof(object)))
            return FindReference(type, text);
        if (TemplateValueParser.ElementOf(type) is { } element && text.StartsWith('@'))
            return TemplateValueParser.ListOf(type, element, text.Split(',', StringSplitOptions.TrimEntries).Select(x => FindReference(element, x)));
        return values.Read(type, text);
    }

    /// <summary>`@id` is an object, or by the field's type a component on it; `@id.Component` names the component, `@id/Path` is a descendant.</summary>
    private object FindReference(Type type, string text)
    {
        if (text.Split('.') is [var owner, var name] && !text.Contains('/') && TypeRegistry.Find(name, typeof(Component)) is { } named
            && type.IsAssignableFrom(named))
        {
            return FindReference(named, owner);
        }
        var id = text[1..].Split('/', 2);
        if (!ids.TryGetValue(id[0], out var item))
            throw new FormatException($"no element has the id '{id[0]}'{NearMiss.Hint(id[0], ids.Keys)}");
        if (id.Length > 1)
            item = FindDescendant(item, id[1]) ?? throw new FormatException($"'{id[0]}' has nothing called '{id[1]}'");
        // A component sought in a placeholder can't be judged, so this ends quietly in Try. A
        // reference to the object itself still succeeds.
        if (placeholders.Contains(item) && !type.IsAssignableFrom(typeof(SceneObject)) && FindOn(item, type) is null)
            throw new UnknownPartException();

        if (type == typeof(SceneObject) || type == typeof(EngineObject) || type == typeof(object))
            return item;
        return FindOn(item, type) ?? throw new FormatException($"'{text}' has no {type.Name}");
    }

    /// <summary>
    /// The object's own component wins. Below a used root the first match counts, so a file can
    /// reach an inner component without knowing where it sits.
    /// </summary>
    private Component? FindOn(SceneObject item, Type type)
    {
        if (item.GetComponent(type) is { } own)
            return own;
        return used.Contains(item) ? item.GetComponentsInChildren<Component>().Find(type.IsInstanceOfType) : null;
    }

    /// <summary>Finds a descendant by its path, or by a name anywhere below.</summary>
    private SceneObject? FindDescendant(SceneObject item, string path)
    {
        // A placeholder stands for its own descendants too, so paths into a template that failed
        // to load cause no further mistakes.
        if (placeholders.Contains(item))
            return item;
        if (item.Transform.Find(path) is { } found)
            return found.SceneObject;
        // A bare name is searched at any depth and the first match is taken; a path with a slash
        // must match as written.
        return path.Contains('/') ? null : item.GetComponentsInChildren<Transform>().Find(x => x.Name == path)?.SceneObject;
    }

    /// <summary>
    /// Applies the attributes of a 'set' to the item, or to the descendant named by 'on'.
    /// </summary>
    private void Override(SceneObject item, XElement element)
    {
        var target = item;
        if (element.Attribute("on") is { } on)
        {
            if (FindDescendant(item, on.Value) is not { } found)
            {
                Mistake(on,
                    $"'{item.Name}' has nothing called '{on.Value}'{NearMiss.Hint(on.Value, item.GetComponentsInChildren<Transform>().Select(x => x.Name))}");
                return;
            }
            target = found;
        }

        SetObject(target, element);
        foreach (var attribute in element.Attributes())
        {
            // `Label.Text` splits into component and field. A name without a dot can place the
            // object or be one of the four that are handled above.
            var parts = attribute.Name.LocalName.Split('.', 2);
            if (parts.Length == 2)
            {
                if (FindComponent(parts[0], attribute) is not { } type)
                    continue;
                if (FindOn(target, type) is { } component)
                    SetField(component, parts[1], attribute);
                else if (!placeholders.Contains(target))
                    Mistake(attribute, $"'{target.Name}' has no {parts[0]}");
            }
            else if (Array.IndexOf(RectAttributes.Names, parts[0]) >= 0)
            {
                Try(attribute, () => RectAttributes.Apply(target.Transform, parts[0], attribute.Value, values));
            }
            else if (parts[0] is not ("on" or "active" or "layer" or "tag"))
            {
                Mistake(attribute, $"'{parts[0]}' can't be set; write Component.field");
            }
        }
    }

    /// <summary>Connects events to methods, as in `Button.Click="@id.Component.Method"`, with an optional constant in `value`.</summary>
    private void Wire(SceneObject item, XElement element)
    {
        var constant = element.Attribute("value");
        // Each event has its own Try, so one wrong connection doesn't stop the others. They share
        // the constant.
        foreach (var attribute in element.Attributes().Where(x => x.Name.LocalName != "value"))
            Try(attribute, () => Wire(item, attribute, constant));
    }

    private void Wire(SceneObject item, XAttribute attribute, XAttribute? constant)
    {
        var parts = attribute.Name.LocalName.Split('.', 2);
        if (parts.Length != 2 || FindComponent(parts[0], attribute) is not { } type)
            return;
        var source = FindOn(item, type)
            ?? throw (placeholders.Contains(item) ? new UnknownPartException() : new FormatException($"'{item.Name}' has no {parts[0]}"));
        var events = AuthoredType.Of(type).Fields.Where(x => typeof(WiredEventBase).IsAssignableFrom(x.Type)).ToArray();
        var field = Array.Find(events, x => x.Name == parts[1])
            ?? throw new FormatException($"{parts[0]} has no event '{parts[1]}'{NearMiss.Hint(parts[1], events.Select(x => x.Name))}");

        var path = attribute.Value.TrimStart('@').Split('.');
        if (path.Length != 3)
            throw new FormatException($"'{attribute.Value}' must read @id.Component.Method");
        if (FindComponent(path[1], attribute) is not { } targetType)
            return;
        var target = (Component)FindReference(targetType, "@" + path[0]);
        // Searched on the actual class of the target, which may derive from the one named in the
        // file.
        var method = WiredCall.FindMethod(target.GetType(), path[2])
            ?? throw new FormatException($"{path[1]} offers no method '{path[2]}' to templates");

        var parameter = method.GetParameters().FirstOrDefault()?.ParameterType;
        // The constant is read as the type of the method's first parameter. A method without
        // parameters gets null.
        var value = constant is not null && parameter is not null ? ReadValue(parameter, constant.Value) : null;
        var wired = (WiredEventBase)field.Field.GetValue(source)!;
        // Without a constant the event must supply the argument: a method that wants an int can't
        // be wired to an event that gives a string or nothing.
        if (parameter is not null && constant is null && (wired.ArgumentType is not { } given || !parameter.IsAssignableFrom(given)))
            throw new FormatException($"{path[1]}.{path[2]} wants a {parameter.Name}, which {parts[1]} doesn't give; add value=\"...\"");
        wired.Wire(new(target, path[2], value, constant is not null));
    }

    /// <summary>Reports fields that must be set but are left out in the file.</summary>
    private void FindMissing(SceneObject root, XElement source)
    {
        foreach (var component in root.GetComponentsInChildren<Component>())
        {
            foreach (var field in AuthoredType.Of(component.GetType()).Fields)
            {
                // Missing means null, so a left-out field of a type such as int isn't reported. A
                // component without an origin, such as one added because another requires it, is
                // reported at the root element.
                if (IsMissing(component, field))
                    mistakes.Add(
                        $"{component.Origin ?? OriginOf(source)}: {component.GetType().Name} of '{component.SceneObject.Path}' needs its field '{field.Name}'");
            }
        }
    }

    /// <summary>Whether a field must be set but is left out. One whose value was wrong has been reported already.</summary>
    private bool IsMissing(object target, AuthoredField field) =>
        !field.IsOptional && field.Field.GetValue(target) is null && !assigned.Contains((target, field.Name));

    /// <summary>
    /// Turns an exception into a mistake at the given place and lets loading go on. It catches all
    /// kinds, so an error inside a setter or parser also appears as a mistake in the template.
    /// </summary>
    private void Try(XObject at, Action action)
    {
        try
        {
            action();
        }
        catch (UnknownPartException)
        {
            // The template that couldn't be loaded is already reported.
        }
        catch (Exception e)
        {
            Mistake(at, e.Message);
        }
    }

    /// <summary>
    /// Signals that a part can't be checked because its template failed to load. It must be thrown
    /// inside a Try, which drops it.
    /// </summary>
    private sealed class UnknownPartException : Exception;
}
