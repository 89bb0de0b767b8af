namespace Nightlore.Engine;

[Gallery("Dropdowns")]
public sealed class DropdownsPage() : TemplatePage("Gallery/Dropdowns");
