namespace Brimhold.Toolkit.Resources;

/// <summary>
/// A component of a pooled object that has lost what it had made of itself when it came back. Its started hook has run for the first
/// borrower, so the pool calls it for each further one.
/// </summary>
internal interface IBeginsAnew
{
    /// <summary>Called in the frame after the object was lent again: the borrower may have told the component something else by then.</summary>
    void BeginAnew();
}
