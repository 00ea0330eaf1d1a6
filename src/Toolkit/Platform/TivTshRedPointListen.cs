using Brimhold.Engine;

namespace Plateform;

/// <summary>Stand-in: will show a red dot while the customer service has an unread answer.</summary>
public class TivTshRedPointListen : Behaviour;

/// <inheritdoc/>
public class TivTshRedPointListenOpen : TivTshRedPointListen;
