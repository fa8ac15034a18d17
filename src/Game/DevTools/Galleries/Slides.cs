/*
 * Keeps one page alive at a time and swaps it when the clock reaches the next.
 */
using Velmoor.Engine.Timing;

namespace Velmoor.Game.DevTools.Galleries;

/// <summary>Shows one template after the other.</summary>
public sealed class Slides : Component
{
    private SceneObject? _page;
    /// <summary>
    /// No page has index -1, so the first frame shows one.
    /// </summary>
    private int _shown = -1;

    public List<string> Pages { get; set; } = [];
    public float Seconds { get; set; } = 8f;

    protected override void OnFrameUpdate()
    {
        // With 3 pages of 8 seconds, time 20 gives page 2. Pages must not be empty, because its
        // count is the divisor.
        var due = (int)(Time.Now / Seconds) % Pages.Count;
        if (due == _shown)
            return;
        _page?.Destroy();
        _page = Template.Named(Pages[due]).Instantiate(Object);
        _shown = due;
    }
}
