using SDL;
using static SDL.SDL3;

namespace Brimhold.Engine;

/// <summary>The machine's accelerometer, if it has one. It is open only while somebody wants to know how the machine is moved.</summary>
internal static unsafe class MotionSensor
{
    private static SDL_Sensor* sensor;
    private static bool isWanted;

    /// <summary>Its readings come as events of the window.</summary>
    public static bool IsWanted
    {
        set
        {
            if (isWanted == value)
                return;
            isWanted = value;
            if (value)
                Open();
            else
                Close();
        }
    }

    private static void Open()
    {
        if (!SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_SENSOR))
            return;
        using var known = SDL_GetSensors();
        for (var i = 0; known is not null && i < known.Count && sensor is null; i++)
        {
            sensor = SDL_OpenSensor(known[i]);
            if (sensor is null || SDL_GetSensorType(sensor) == SDL_SensorType.SDL_SENSOR_ACCEL)
                continue;
            SDL_CloseSensor(sensor);
            sensor = null;
        }
        if (sensor is null)
            SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_SENSOR);
    }

    private static void Close()
    {
        if (sensor is null)
            return;
        SDL_CloseSensor(sensor);
        sensor = null;
        SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_SENSOR);
    }
}
