using Brimhold.Engine;
using Brimhold.Toolkit.Crowds;
using Brimhold.Toolkit.Resources;
using Game.GPUSkinning;

namespace Brimhold.Game.City;

/// <summary>An effect that follows a bone for a while, and can be played again.</summary>
public class ResCollectionParticle : ISkinBonePart
{
    private bool _isDestory, _isPlay;
    private GameObject? _particle;
    private string _particleName = "";
    private float _currentTime, _durationTime;
    private ObjectEntityItem? _parentItem;

    /// <summary>Grows with each playing and each stop: what comes for an earlier one goes back.</summary>
    private int ticket;

    /// <summary>Whose bone it follows.</summary>
    public ObjectEntityItem? ParentItem => _parentItem;

    public bool IsPlaying => _isPlay;

    /// <param name="durationTime">Seconds.</param>
    public void SetParticleData(string name, float durationTime, ObjectEntityItem? parentItem) =>
        (_isDestory, _particleName, _durationTime, _parentItem) = (false, name, durationTime, parentItem);

    public void Play()
    {
        Stop();
        _isPlay = true;
        var asked = ticket;
        Borrowed.Ask(_particleName, true, particle =>
        {
            if (asked != ticket)
            {
                Borrowed.Return(particle);
                return;
            }
            _particle = particle;
            Hide();
        });
    }

    public void Stop()
    {
        ticket++;
        (_isPlay, _currentTime) = (false, 0);
        Borrowed.Return(_particle);
        _particle = null;
    }

    /// <summary>Until it is told again where its bone is.</summary>
    public void Hide() => _particle?.CustomSetActive(false);

    /// <summary>It has left its bone.</summary>
    public void Clear()
    {
        _isDestory = true;
        Stop();
    }

    public void OnUpdateBonePart(Vector3 worldPos, Quaternion worldRot, Vector3 worldScale)
    {
        if (!_isPlay || _isDestory || !_particle)
            return;
        _particle.Transform.SetPositionAndRotation(worldPos, worldRot);
        _particle.Transform.LocalScale = worldScale;
        _particle.CustomSetActive(true);
        _currentTime += Time.DeltaTime;
        if (_currentTime >= _durationTime)
            Stop();
    }
}
