/*
 * Registers the sound page under Foundation, with its template path.
 */
using Nightlore.Engine;

namespace Brindle;

[Gallery("Sound", "Foundation")]
public sealed class SoundPage() : TemplatePage("Gallery/Sound");
