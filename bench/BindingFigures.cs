using System.ComponentModel;
using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using Nightlore.Engine;
using Component = Nightlore.Engine.Component;

namespace Nightlore.Bench;

/// <summary>Measures how long a change of a view model takes to reach the widgets.</summary>
public static class BindingFigures
{
    private const int Widgets = 100;

    private sealed class Castle : ObservableObject
    {
        public int Attackers { get; set => SetProperty(ref field, value); }
        public string Name => "Duskmere";
        public void Tell(PropertyChangedEventArgs e) => OnPropertyChanged(e);
    }

    private sealed class War : ObservableObject
    {
        public Castle Castle { get; set => SetProperty(ref field, value); } = new();
    }

    private sealed class Screen : ObservableComponent
    {
        public War War { get; } = new();
    }

    private sealed class Counter : Component
    {
        public readonly PropertyBindingReference<int> Value = new("War.Castle.Attackers");
        public int Shown;

        protected override void OnCreated() => Value.OnValueChanged += x => Shown = x;
        protected override void OnEnabled() => Value.Bind(this);
        protected override void OnDisabled() => Value.Unbind();
    }

    public static void Run()
    {
        using var host = new Host();
        var screen = new SceneObject("Screen").AddComponent<Screen>();
        var counters = Enumerable.Range(0, Widgets).Select(i => new SceneObject($"Counter {i}", screen.Transform).AddComponent<Counter>()).ToArray();
        var castle = screen.War.Castle;
        var (attackers, name) = (new PropertyChangedEventArgs("Attackers"), new PropertyChangedEventArgs("Name"));

        Measure.Print($"a new number, three parts deep, to {Widgets} widgets", () => castle.Attackers++);
        Measure.Print("the same number told again", () => castle.Tell(attackers));
        Measure.Print("a change that no widget shows", () => castle.Tell(name));
        var (one, other) = (new Castle { Attackers = 1 }, new Castle { Attackers = 2 });
        Measure.Print("the object in the middle replaced", () => screen.War.Castle = screen.War.Castle == one ? other : one);
        Measure.Print("one widget switched off and on", () =>
        {
            counters[0].SceneObject.SetActive(false);
            counters[0].SceneObject.SetActive(true);
        });
    }
}
