/*
 * Declares the callback shapes: two hand over an ORNError, one nothing.
 */
using ORN.Core.Error;

namespace ORN.Framework.Delegate;

public delegate void ORNInitializationDelegate(ORNError error);

public delegate void ORNOnPreparedCallback(ORNError error);

public delegate void ORNInitializeSubModuleDelegate();
