using Nightlore.Engine;

namespace Brindle;

/// <summary>A component whose values the widgets on it and below it can bind to.</summary>
public interface IBindingSourceProvider
{
    SourceBindingMetadata SourceBinding { get; }
    Component BindingSourceComponent { get; }

    /// <summary>The name by which a binding refers to this source.</summary>
    string SourceTypeName => BindingSourceComponent.GetType().Name;
}
