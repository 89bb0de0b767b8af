using Nightlore.Engine;

namespace Brindle;

[Gallery("Bound looks", "Widgets")]
public sealed class BoundLooksPage() : TemplatePage("Gallery/BoundLooks");

/// <summary>A lamp, its oil and its keeper: values by which the page's widgets are shown, coloured and disabled.</summary>
public sealed class BoundLooksPageView : ObservableComponent
{
    private bool isLit;
    private int oil = 3;
    private object? keeper;

    public bool IsLit { get => isLit; private set => SetProperty(ref isLit, value); }
    public int Oil { get => oil; private set => SetProperty(ref oil, value); }
    public object? Keeper { get => keeper; private set => SetProperty(ref keeper, value); }

    [Wired]
    public void Light(bool lit) => IsLit = lit;

    [Wired]
    public void Burn() => Oil = Oil > 0 ? Oil - 1 : 5;

    [Wired]
    public void CallKeeper() => Keeper = Keeper is null ? "Wes" : null;
}
