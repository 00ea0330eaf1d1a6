using Brimhold.Engine;

namespace Plateform;

/// <summary>Stand-in: will say how pictures of players are uploaded.</summary>
public class OpsUploadSetting : Behaviour;

/// <inheritdoc/>
public class OpenOpsUploadSetting : OpsUploadSetting;
