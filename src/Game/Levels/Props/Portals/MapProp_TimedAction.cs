using Velmoor.Game.Levels.Props.Labels;

namespace Velmoor.Game.Levels.Props.Portals;

/// <summary>Fills a bar while the hero stands on it, and acts in every frame in which the bar is full.</summary>
public class MapProp_TimedAction : MapPropBase
{
    private const float ProgressPerSecond = 50f;

    private float _progress;

    public float ActionTimeNeed { get; set; } = 100f;

    protected override void OnFrameUpdate()
    {
        if (!IsTrigger)
            return;

        SetProgressBar(_progress + Time.Delta * ProgressPerSecond);
        if (_progress >= ActionTimeNeed)
            DoAction();
    }

    public override void OnPlayerExit() => SetProgressBar(0f);

    protected virtual void DoAction() { }

    private void SetProgressBar(float progress)
    {
        _progress = progress;
        (ClonedMapPropLabel as MapPropLabel_TimedAction)?.SetProgressBar(progress / ActionTimeNeed);
    }
}
