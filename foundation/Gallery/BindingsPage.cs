/*
 * Shows bindings to a path through an object that may be absent. The view offers one student or
 * null, and CallNext replaces the whole object with the next from a fixed table, while the student
 * itself announces changes of level, strength and wakefulness. The widgets derived from
 * BindingsPageWidget pass a bound value on to a label, a bar or a toggle.
 */
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Input;
using Nightlore.Engine;

namespace Brindle;

[Gallery("Bindings", "Foundation")]
public sealed class BindingsPage() : TemplatePage("Gallery/Bindings");

/// <summary>Holds a student that can be replaced or removed. The page's widgets are bound to the student's values by path.</summary>
public sealed class BindingsPageView : ObservableComponent
{
    private static readonly (string Name, string House, float Strength)[] students = [("Juniper", "House Fern", 1),
        ("Wes", "House Copper", 0.5f), ("Odile", "House Frost", 0.75f)];
    private BindingsPageStudent? student;
    private int next;

    public BindingsPageStudent? Student { get => student; private set => SetProperty(ref student, value); }

    [Wired]
    public void CallNext()
    {
        // Goes round the table: with three students, the fourth call brings the first one again.
        var (name, house, strength) = students[next++ % students.Length];
        Student = new() { Name = name, House = house, Strength = strength, IsAwake = true };
    }

    [Wired]
    public void SendAway() => Student = null;

    [Wired]
    public void Wake(bool isAwake)
    {
        // The switch can still be used after the student was sent away; there is nothing to set
        // then.
        if (Student is not null)
            Student.IsAwake = isAwake;
    }

    protected override void OnAwake() => CallNext();
}

public sealed partial class BindingsPageStudent : ObservableObject
{
    private const float Effort = 0.25f;

    [ObservableProperty] private int level = 1;
    /// <summary>
    /// CanTrain depends on this value and on isAwake, so a change of either tells the command to
    /// ask again.
    /// </summary>
    [ObservableProperty, NotifyCanExecuteChangedFor(nameof(TrainCommand))] private float strength;
    [ObservableProperty, NotifyCanExecuteChangedFor(nameof(TrainCommand))] private bool isAwake;

    public required string Name { get; init; }
    public required string House { get; init; }

    [RelayCommand(CanExecute = nameof(CanTrain))]
    private void Train()
    {
        Level++;
        Strength -= Effort;
    }

    /// <summary>
    /// A strength of 0.5 allows two trainings, the second at exactly 0.25. Quarters are exact in a
    /// float, so rounding can't spoil this comparison.
    /// </summary>
    private bool CanTrain() => IsAwake && Strength >= Effort;
}

/// <summary>The base of the page's bound widgets.</summary>
public abstract class BindingsPageWidget<T> : BoundWidget<T>
{
    [Authored] private PropertyBindingReference<T> m_Value = new();

    protected override PropertyBindingReference<T> Reference => m_Value;
}

public sealed class BindingsPageText : BindingsPageWidget<string>
{
    [Authored] private string whenEmpty = "";

    protected override void OnValue(string? value) => GetComponent<Label>()!.Text = value ?? whenEmpty;
}

public sealed class BindingsPageBar : BindingsPageWidget<float>
{
    /// <summary>
    /// The value becomes the right anchor, so the layout stretches the bar to that share of its
    /// parent: 0.75 ends it at three quarters of the width.
    /// </summary>
    protected override void OnValue(float value) => SceneObject.Rect.AnchorMax = new(value, 1);
}

public sealed class BindingsPageSwitch : BindingsPageWidget<bool>
{
    /// <summary>
    /// Set without a notice, so that a value coming from the binding isn't reported back as if the
    /// user had switched it.
    /// </summary>
    protected override void OnValue(bool value) => GetComponent<Toggle>()!.SetIsOnWithoutNotify(value);
}
