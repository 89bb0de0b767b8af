/*
 * Gives the reports that Incidentals carries a common base type, without members.
 */
namespace Duskmere;

public abstract class Incidental;
