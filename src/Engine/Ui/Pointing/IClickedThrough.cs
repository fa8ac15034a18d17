namespace Velmoor.Engine.Ui.Pointing;

/// <summary>
/// What people click away line by line. They click on for a moment when it has gone, and that isn't meant for what lies below.
/// </summary>
public interface IClickedThrough;
