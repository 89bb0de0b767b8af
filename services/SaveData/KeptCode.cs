using Duskmere;

namespace Nightlore;

/// <summary>
/// A restore code as it is kept outside of the save, and the id of the world that made it: no other world may see it.
/// Earlier versions kept the code alone, as this one does where the world tells no id.
/// </summary>
internal sealed record KeptCode(string Code, string? World)
{
    /// <summary>The code in the first line, where people find it, and the world in the second.</summary>
    public string Text => World is null ? Code : $"{Code}\n{World}";

    /// <summary>Nothing when the text is damaged.</summary>
    public static KeptCode? Read(string? text) => text?.Split('\n') switch
    {
        [{ Length: Constants.RESTORE_CODE_LENGTH } code] => new(code, null),
        [{ Length: Constants.RESTORE_CODE_LENGTH } code, { Length: > 0 } world] => new(code, world),
        _ => null,
    };
}
