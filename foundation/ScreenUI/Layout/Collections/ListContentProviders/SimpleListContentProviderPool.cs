using Nightlore.Engine;

namespace Brindle;

/// <summary>Stores hidden cells by the template they were made from, and templates by their address.</summary>
public sealed class SimpleListContentProviderPool(SceneObject owner, IAssetCatalogService? assetCatalogService)
{
    private readonly Dictionary<RectTransform, Stack<RectTransform>> stacks = [];
    private readonly Dictionary<string, SceneObject> templates = [];

    /// <summary>Returns the cell that was released last. Cells that were destroyed in the meantime are skipped.</summary>
    public RectTransform? Get(RectTransform template, Func<RectTransform>? instantiateOnEmpty = null)
    {
        var stack = StackOf(template);
        while (stack.TryPop(out var cell))
        {
            if (cell != null)
                return cell;
        }
        return instantiateOnEmpty?.Invoke();
    }

    public void Return(RectTransform template, RectTransform element) => StackOf(template).Push(element);

    /// <summary>Removes the cells; the templates stay.</summary>
    public void Clear() => stacks.Clear();

    public void AddTemplateImmediate(string address, SceneObject template) => templates[address] = template;

    /// <exception cref="KeyNotFoundException">When the address was never stored.</exception>
    public SceneObject GetTemplate(string address) =>
        TryGetTemplate(address) ?? throw new KeyNotFoundException($"The list '{owner.Path}' has no template '{address}'.");

    public SceneObject? TryGetTemplate(string address) => templates.TryGetValue(address, out var template) && template != null ? template : null;

    public async Task SetTemplateAsync(string address)
    {
        if (TryGetTemplate(address) is not null || assetCatalogService is null)
            return;
        var (template, _) = await assetCatalogService.LoadAssetAsync<SceneObject>(address);
        if (template != null)
            templates[address] = template;
    }

    public Task AddTemplatesAsync(IEnumerable<string> addresses) => Task.WhenAll(addresses.Select(SetTemplateAsync).ToArray());

    private Stack<RectTransform> StackOf(RectTransform template)
    {
        if (!stacks.TryGetValue(template, out var stack))
            stacks.Add(template, stack = new());
        return stack;
    }
}
