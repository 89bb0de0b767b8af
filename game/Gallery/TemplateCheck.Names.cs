using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>What templates and routes call by name must be there, and what they wire to a press must be within reach.</summary>
public sealed partial class TemplateCheck
{
    private void CheckNames(SceneObject root)
    {
        foreach (var component in root.GetComponentsInChildren<Component>())
        {
            switch (component)
            {
                case Label label: CheckName(label, label.Style, "text style", theme.TextNames); break;
                case Panel panel: CheckName(panel, panel.Style, "panel", theme.PanelNames); break;
                case Icon icon: CheckName(icon, icon.IconName, "icon", theme.IconNames); break;
                case LocalizeTextEvent { StringReference: { IsEmpty: false } text }: CheckText(component, text); break;
                case Button { OnClick.HasWiredCalls: true } when !isPartial && !CanBeHit(component):
                    Tell(component, "can't be pressed: nothing in it takes touches"); break;
                case BoundAmount or TextEvent when BindingsOf(component).All(static x => string.IsNullOrEmpty(x.Binding)):
                    Tell(component, "is bound to nothing"); break;
            }
        }
    }

    /// <summary>A button within another one takes its touches for itself.</summary>
    private static bool CanBeHit(Component button) =>
        button.GetComponentsInChildren<Graphic>().Any(x => x.RaycastTarget && x.GetComponentInParent<Selectable>() == button);

    private void CheckName(Component at, string name, string kind, IReadOnlyCollection<string> known)
    {
        if (!known.Contains(name))
            Tell(at, $"asks for the {kind} '{name}', which no file below content/theme has{NearMiss.Hint(name, known)}");
    }

    private void CheckText(Component at, LocalizedString text)
    {
        var table = text.Table.Length > 0 ? text.Table : texts.DefaultTable;
        var lacking = texts.Locales.Where(x => texts.Find(text.Table, text.Entry, x) is null).ToArray();
        if (lacking.Length == 0 || texts.IsBroken(table))
            return;
        // A name that one language has is right.
        var where = lacking.Length < texts.Locales.Count
            ? $" in {string.Join(", ", lacking.Select(static x => x.Code))}"
            : NearMiss.Hint(text.Entry, texts.EntriesOf(table, lacking[0]).Keys);
        Tell(at, $"shows the text '{text.Table}/{text.Entry}', which no file below content/strings has{where}");
    }

    private void CheckRoutes()
    {
        foreach (var route in routes.Values)
        {
            foreach (var parent in route.History.RequiredParents.Where(x => !routes.ContainsKey(x)))
                Tell(route, $"needs '{parent}' below it, which is no route{NearMiss.Hint(parent, routes.Keys)}");
            if (!library.Names.Contains(route.Address))
                Tell(route, $"opens the template '{route.Address}', which doesn't exist{NearMiss.Hint(route.Address, library.Names)}");
            else if (route.ViewType is not { } view)
                Tell(route,
                    $"names the view '{route.ViewTypeName}', and no class is called so{NearMiss.Hint(route.ViewTypeName, TypeRegistry.NamesOf(typeof(IVisualBase)))}");
            else if (TryGet(route.Address, out _) is { } template && !template.Components.Any(view.IsInstanceOfType))
                Tell(route, $"has no view: put <{view.Name}/> on the root of '{route.Address}'");
        }
    }

    /// <summary>Returns null when the template itself is faulty, which is reported elsewhere.</summary>
    private SceneObject? TryGet(string template, out TemplateException? fault)
    {
        fault = null;
        try
        {
            return library.Get(template);
        }
        catch (TemplateException e)
        {
            fault = e;
            return null;
        }
    }

    private void Tell(PopupAssetReferenceSetting route, string fault) => mistakes.Add($"{route.Origin}: the route '{route.Name}' {fault}");
}
