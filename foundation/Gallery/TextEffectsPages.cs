/*
 * Registers four gallery pages about text under Widgets. The classes hold no logic: each only
 * passes its template path to the base class.
 */
using Nightlore.Engine;

namespace Brindle;

[Gallery("Typewriter", "Widgets")]
public sealed class TypewriterPage() : TemplatePage("Gallery/Typewriter");

[Gallery("Title card", "Widgets")]
public sealed class TitleCardPage() : TemplatePage("Gallery/TitleCard");

[Gallery("Vertical text", "Widgets")]
public sealed class VerticalTextPage() : TemplatePage("Gallery/VerticalText");

[Gallery("Text selection", "Widgets")]
public sealed class TextSelectionPage() : TemplatePage("Gallery/TextSelection");
