/*
 * Names the mirroring directions as separate bits, so Horizontal | Vertical is 3.
 */
namespace Nightlore.Engine;

[Flags]
public enum Mirror
{
    None = 0,
    Horizontal = 1,
    Vertical = 2,
}
