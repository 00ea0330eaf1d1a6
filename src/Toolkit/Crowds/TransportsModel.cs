using Brimhold.Engine;

namespace Brimhold.Toolkit.Crowds
{
    /// <summary>Names the parts of an airship for the scripts.</summary>
    public class TransportsModel : Behaviour
    {
        public Transform? AirBag;
        public Transform? Deck;
        public Transform? TailWing;
        public Transform? Engine;
    }
}

namespace OpenScripts.GameApp.Transports
{
    /// <inheritdoc/>
    public class OpenTransportsModel : Brimhold.Toolkit.Crowds.TransportsModel;
}
