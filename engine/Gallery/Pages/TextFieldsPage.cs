namespace Nightlore.Engine;

[Gallery("Text fields")]
public sealed class TextFieldsPage() : TemplatePage("Gallery/TextFields");
