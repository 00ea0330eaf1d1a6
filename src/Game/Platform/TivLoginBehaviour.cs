using Brimhold.Engine;

namespace Plateform;

/// <summary>Takes the client from nothing to a signed-in player.</summary>
public class TivLoginBehaviour : Behaviour
{
    public void SignIn()
    {
    }
}
