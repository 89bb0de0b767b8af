using CommunityToolkit.Mvvm.ComponentModel;

namespace Nightlore;

/// <summary>What one page of a carousel shows. Each kind has a class of its own, with what its template needs besides.</summary>
public class CarouselDetails : ObservableObject
{
    private string? name;
    private string? template;
    private string? buttonSprite;

    /// <summary>By which others find the item.</summary>
    public virtual string? Name { get => name; set => SetProperty(ref name, value); }

    /// <summary>The address of the page's template.</summary>
    public virtual string? Template { get => template; set => SetProperty(ref template, value); }

    public virtual string? Icon => Name;

    /// <summary>The picture on the item's button beside the carousel.</summary>
    public string? ButtonSprite { get => buttonSprite; set => SetProperty(ref buttonSprite, value); }

    /// <summary>A copy. Pages always get a copy, so that they see a new item. Subclasses with more values copy them, too.</summary>
    public virtual CarouselDetails Refresh() => new() { Name = Name, Template = Template, ButtonSprite = ButtonSprite };
}
